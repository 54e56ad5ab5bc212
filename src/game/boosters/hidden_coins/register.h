/*
 * Declares the one call that adds hidden coins to the registry.
 */
#pragma once

class Registry;

void RegisterHiddenCoins(Registry& registry);
