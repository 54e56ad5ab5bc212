/*
 * Declares the one call that adds the journey mode to a registry.
 */
#pragma once

class Registry;

void RegisterJourney(Registry& registry);
