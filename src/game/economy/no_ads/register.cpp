/*
 * Registers the no-ads products, their display condition, the reward of days, the two views and
 * the debug pages at start-up.
 */
#include "game/economy/no_ads/register.h"

#include "app/startup/registry.h"
#include "game/economy/no_ads/no_ads_features.h"
#include "game/economy/no_ads/no_ads_products.h"
#include "game/economy/no_ads/no_ads_views.h"

void RegisterNoAds(Registry& registry) {
    registry.AddAssetKind<NoAdsProductData, ProductData>("no-ads/permanent");
    registry.AddAssetKind<NoAdsDisplayConditionData, ProductDisplayConditionData>("no-ads/conditions");
    registry.AddAssetKind<ProductNoAdsBundleData, ProductData>("no-ads/bundles");
    registry.AddAssetKind<RemoveAdsForXDaysProductData, ProductData>("no-ads/timed");
    registry.AddAssetKind<RemoveAdsForXDaysRewardData, RewardData>("reward-kinds/no-ads-days");
    registry.AddView<NoAdsProductCardView>();
    registry.AddView<NoAdsForXDaysWidgetView>();
    // The pages are passed as functions, because their content depends on whether a game runs when
    // they are called.
    registry.AddDebugPage(NoAdsPopupCheats);
    registry.AddDebugPage(NoAdsForXDaysCheats);
    registry.AddDebugPage(NoAdsBundleCheats);
}
