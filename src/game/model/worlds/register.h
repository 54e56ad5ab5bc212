/*
 * Declares the call that registers the world types with a registry.
 */
#pragma once

class Registry;

void RegisterWorlds(Registry& registry);
