/*
 * Declares the function that registers the HUD with a Registry.
 */
#pragma once

class Registry;

void RegisterHud(Registry& registry);
