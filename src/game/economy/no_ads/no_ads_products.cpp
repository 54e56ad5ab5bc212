#include "game/economy/no_ads/no_ads_products.h"

#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/products/products.h"
#include "game/economy/rewards/rewards.h"
#include "services/no_ads/no_ads.h"

void NoAdsProductData::Grant() const { GrantNoAds(*this); }

bool NoAdsProductData::IsProductGranted() const { return NoAdsService::IsPermanentNoAdsActiveOnUserdata(); }

// It pays even if the ads are off already. The purchase service grants each transaction only once.
void ProductNoAdsBundleData::Grant() const {
    NoAdsService::RemoveAdsPermanently();
    for (const ProductReward& line : Rewards) {
        if (*line.Amount != 0) GrantRewards({&line, 1}, "store");
    }
    ShowSuccessPopup(*this);
}

bool NoAdsDisplayConditionData::IsDisplayed() const {
    return !NoAdsService::IsNoAdsActiveOnUserdata() && !NoAdsService::IsRemoveAdsForXDaysFeatureActive() &&
           NoAdsBundleService::IsPermanentNoAdsOnActiveOnStore();
}
