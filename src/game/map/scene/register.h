/*
 * Declares the registration of the scene's settings, with Registry only forward declared.
 */
#pragma once

class Registry;

void RegisterScene(Registry& registry);
