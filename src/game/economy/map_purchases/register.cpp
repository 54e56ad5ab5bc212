/*
 * Hooks map purchases into start-up: their switch comes from the "Trovara" config, and their
 * products are registered as ProductData.
 */
#include "game/economy/map_purchases/register.h"

#include "app/startup/registry.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/map_purchases/map_purchases_config.h"

void RegisterMapPurchases(Registry& registry) {
    registry.AddConfig<MapPurchasesConfig>("Trovara");
    registry.AddAssetKind<MapProductData, ProductData>("map-products");
}
