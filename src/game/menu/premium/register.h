/*
 * Declares the function that registers everything for premium maps.
 */
#pragma once

class Registry;

void RegisterPremiumMaps(Registry& registry);
