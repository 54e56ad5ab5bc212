/*
 * Ties each product record type to the name it is registered under, and adds the currency
 * configuration, through one call on the registry that the caller passes in.
 */
#include "game/model/products/register.h"

#include "app/startup/registry.h"
#include "game/model/products/consumable_data.h"
#include "game/model/products/currency_config.h"
#include "game/model/products/currency_data.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"

void RegisterProducts(Registry& registry) {
    // A derived type names its base as the second argument, as BoosterData does with
    // ConsumableData. Types without such a base here use AddAsset.
    registry.AddAssetKind<BoosterData, ConsumableData>("boosters");
    registry.AddAsset<ConsumableListData>("booster-lists");
    registry.AddAsset<ConsumableDisplayData>("consumable-displays");
    registry.AddAssetKind<ConsumableCurrencyData, ConsumableData>("consumable-currencies");
    registry.AddAsset<CurrencyData>("currencies");
    registry.AddAsset<ProductData>("products");
    // Discounted products have a name of their own but remain a kind of ProductData.
    registry.AddAssetKind<DiscountedProductData, ProductData>("discounted-products");
    registry.AddAsset<ProductDisplayData>("product-displays");
    registry.AddAsset<BoosterShopContentData>("booster-shops");
    registry.AddAsset<ProductListData>("product-lists");
    registry.AddAsset<GameModeRewardData>("rewards");
    registry.AddAsset<ChestDisplayData>("chests");
    registry.AddConfig<CurrencyConfig>("Trovara");
}
