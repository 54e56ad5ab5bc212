/*
 * Declares the function that enters the camera's configuration in a registry.
 */
#pragma once

class Registry;

void RegisterCamera(Registry& registry);
