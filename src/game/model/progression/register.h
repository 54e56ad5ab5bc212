/*
 * Declares the call that adds the progression configs to a registry.
 */
#pragma once

class Registry;

void RegisterProgression(Registry& registry);
