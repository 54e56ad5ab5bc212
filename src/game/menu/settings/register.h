/*
 * Declares the function that registers the settings menu.
 */
#pragma once

class Registry;

void RegisterSettings(Registry& registry);
