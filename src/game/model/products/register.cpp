#include "game/model/products/register.h"

#include "app/startup/registry.h"
#include "game/model/products/consumable_data.h"
#include "game/model/products/currency_config.h"
#include "game/model/products/currency_data.h"
#include "game/model/products/product_data.h"

void RegisterProducts(Registry& registry) {
    registry.AddAsset<BoosterData>("boosters");
    registry.AddAsset<ConsumableListData>("booster-lists");
    registry.AddAsset<ConsumableDisplayData>("consumable-displays");
    registry.AddAsset<ConsumableCurrencyData>("consumable-currencies");
    registry.AddAsset<CurrencyData>("currencies");
    registry.AddAsset<ProductData>("products");
    registry.AddAsset<ProductListData>("product-lists");
    registry.AddAsset<GameModeRewardData>("rewards");
    registry.AddAsset<MapProductData>("map-products");
    registry.AddAsset<ChestDisplayData>("chests");
    registry.AddConfig<CurrencyConfig>("Trovara");
}
