/*
 * Declares the function that registers the settings screen.
 */
#pragma once

class Registry;

void AddSettingsScreen(Registry& registry);
