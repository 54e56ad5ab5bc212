/*
 * Declares the function that puts the home screen into the Registry.
 */
#pragma once

class Registry;

void RegisterHome(Registry& registry);
