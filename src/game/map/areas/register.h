/*
 * Declares the one call that registers the areas with a given registry.
 */
#pragma once

class Registry;

void RegisterAreas(Registry& registry);
