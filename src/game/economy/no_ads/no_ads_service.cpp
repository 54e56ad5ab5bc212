/*
 * Answers whether the ads are off and which product is offered for removing them. A permanent
 * removal or a saved expiration date turns them off. What is on offer follows from the version
 * numbers in ShopConfig. While the ads are off no bundle is active, so the choice falls through to
 * the timed or the permanent product.
 */
#include "game/economy/no_ads/no_ads_service.h"

#include <algorithm>

#include "app/config/config.h"
#include "app/data/persistent.h"
#include "app/hub/fendral_service.h"
#include "base/core/log.h"
#include "game/economy/no_ads/no_ads_products.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/map/device_time/device_time.h"
#include "game/map/device_time/period_timer.h"
#include "game/model/products/product_data.h"
#include "game/model/products/shop_config.h"
#include "services/ads/ad_service.h"

static const Logger logger{"NoAds"};

constexpr const char* ExpirationDateKey = "Game.Trovara.RemoveAdsForXDays.ExpirationDate";

static const Persistent<DateTime> ExpirationDate{ExpirationDateKey};  // of the local clock, without a time zone
static const PaidDays Days{"Game.Trovara.RemoveAdsForXDays", ExpirationDate};

static const ShopConfig& Shop() { return Config<ShopConfig>(); }

namespace NoAdsService {

bool IsNoAdsActiveOnUserdata() { return IsPermanentNoAdsActiveOnUserdata() || IsAnyRemoveAdsForXDaysOnUserdata(); }
bool IsPermanentNoAdsActiveOnUserdata() { return AreAdsDisabledPermanently(); }
// Looks only for a saved date and not at the clock, so an expired period counts until the date is
// removed.
bool IsAnyRemoveAdsForXDaysOnUserdata() { return ExpirationDate.Exists(); }

std::optional<TimeSpan> TimeLeftWithoutAds() { return Days.TimeLeft(); }

bool BringsNoMoreDays(const ProductData& product) {
    // A gain of 23 hours counts as no more days, a gain of 24 hours as more.
    return std::ranges::any_of(product.Rewards, [](const ProductReward& line) {
        return IsRewardType<RemoveAdsForXDaysRewardData>(line.RewardData.Get()) &&
               Days.Gain(std::chrono::days(*line.Amount)) < std::chrono::days(1);
    });
}

bool IsRemoveAdsForXDaysFeatureActive() {
    return Shop().RemoveAdsForXDaysVersion != 0 && !Shop().RemoveAdsForXDaysProducts.empty();
}

const ProductData* TryGetActiveRemoveAdsForXDays() {
    if (!IsRemoveAdsForXDaysFeatureActive()) return nullptr;
    const auto& products = Shop().RemoveAdsForXDaysProducts;
    // With 3 products, version 5 is cut to 3 and gives index 2, and version -1 gives index 0. The
    // list is not empty here, which std::clamp needs for its upper limit.
    return products[std::clamp(Shop().RemoveAdsForXDaysVersion, 1, static_cast<int>(products.size())) - 1].Get();
}

const ProductData* GetOfferedProduct() {
    if (const ProductData* bundle = NoAdsBundleService::TryGetActiveNoAdsBundleData()) return bundle;
    const ProductData* timed = TryGetActiveRemoveAdsForXDays();
    return timed ? timed : NoAdsBundleService::GetPermanentNoAdsProduct();
}

void RemoveAdsPermanently() { SetAdsDisabledPermanently(true); }

void BeginPeriod(std::chrono::days length) {
    const DateTime end = Days.Begin(length);
    logger.Info("RemoveAdsForXDays: days {} expiration date {}", length.count(), ToText(end));
    logger.Info("RemoveAdsForXDays: userdata {} , {}", ExpirationDateKey, ToText(end));
    // Comes after the new period has begun, since the ad service's rule looks for its date.
    The<AdService>().RefreshAdsDisabled();
}

bool EndPeriodOrGoOn() { return Days.EndOrGoOn(); }

}  // namespace NoAdsService

namespace NoAdsBundleService {

bool IsNoAdsBundleExperimentsActive() { return TryGetActiveNoAdsBundleData() != nullptr; }
bool IsComparableOfferActiveOnPopup() { return Shop().NoAdsBundleExperimentVersion > 2; }
bool IsPermanentNoAdsOnActiveOnStore() { return !IsNoAdsBundleExperimentsActive() || IsComparableOfferActiveOnPopup(); }
bool IsXmasReskinActive() { return Shop().NoAdsBundleXmasReskinActive; }
const ProductData* GetPermanentNoAdsProduct() { return Shop().PermanentNoAdsProductData.Get(); }

const ProductData* TryGetActiveNoAdsBundleData() {
    const int version = Shop().NoAdsBundleExperimentVersion;
    const ProductListData* list = Shop().NoAdsBundleProducts.Get();
    if (version <= 0 || !list || NoAdsService::IsNoAdsActiveOnUserdata()) return nullptr;
    // Versions 1 and 3 give the first product, 2 and 4 the second. From 3 on, the plain product is
    // offered beside the bundle as well. The test above keeps version - 1 from going below 0.
    const auto index = static_cast<std::size_t>(version - 1) % 2;
    return index < list->Products.size() ? list->Products[index].Get() : nullptr;
}

const ProductData* TryGetDiscountedNoAdsBundleProduct() {
    if (!Shop().NoAdsBundleDiscountEnabled) return nullptr;
    const auto days = std::chrono::duration_cast<std::chrono::days>(DeviceDay() - The<FendralService>().AppInstall);
    const ProductData* chosen = nullptr;
    int best = 0;
    for (const NoAdsBundleDiscount& discount : Shop().DiscountedNoAdsBundles) {
        // The longest wait that the player has passed wins: after 10 days, waits of 3, 7 and 14
        // give 7. Of equal waits the first stays, and a wait of 0 is never chosen, because best
        // starts at 0.
        if (discount.RequiredDaysSinceInstall > days.count() || discount.RequiredDaysSinceInstall <= best) continue;
        chosen = discount.DiscountedProduct.Get();
        best = discount.RequiredDaysSinceInstall;
    }
    return chosen;
}

}  // namespace NoAdsBundleService
