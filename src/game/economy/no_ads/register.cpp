#include "game/economy/no_ads/register.h"

#include "app/startup/registry.h"
#include "game/economy/no_ads/no_ads_products.h"

void RegisterNoAds(Registry& registry) {
    registry.AddAssetKind<NoAdsProductData, ProductData>("no-ads/permanent");
    registry.AddAssetKind<NoAdsDisplayConditionData, ProductDisplayConditionData>("no-ads/conditions");
}
