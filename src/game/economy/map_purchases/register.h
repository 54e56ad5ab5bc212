/*
 * Declares the start-up hook for the map purchase config and products.
 */
#pragma once

class Registry;

void RegisterMapPurchases(Registry& registry);
