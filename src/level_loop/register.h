/*
 * Declares the function that adds the level loop to a registry.
 */
#pragma once

class Registry;

void RegisterLevelLoop(Registry& registry);
