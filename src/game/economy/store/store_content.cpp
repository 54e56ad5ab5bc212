/*
 * Decides from the current game state whether the store lists a section or a product. Sections
 * answer through IsShown and products through IsDisplayed. No answer is kept between calls, so a
 * caller has to ask again after a season, an offer or the ads state changes.
 */
#include "game/economy/store/store_content.h"

#include <algorithm>

#include "app/config/config.h"
#include "ecs/contexts.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/economy/offers/starter_pack.h"
#include "game/economy/offers/time_limited_offers.h"
#include "game/map/map_queries.h"
#include "game/model/config/special_offers_config.h"
#include "services/ads/ad_service.h"

// Without a record this returns a lasting empty one, so the seasonal checks need no null test and
// simply find nothing.
static const SeasonsOnSale& Seasons() {
    static const SeasonsOnSale none;
    const SeasonsOnSale* seasons = Game().Find<SeasonsOnSale>();
    return seasons ? *seasons : none;
}

static bool IsActiveNoAdsOffer(const ProductData* active, const AssetRef<ProductData>& product) {
    // Compares Ids, so two separate objects of the same product still match.
    return !NoAdsService::IsPermanentNoAdsActiveOnUserdata() && active && product && active->Id == product->Id;
}

bool StoreContentSectionData::IsShown() const { return *IsEnabled && !(Uuid == NoAdsProductUuid && AreAdsDisabled()); }

bool StoreContentSectionDataStarterPack::IsShown() const {
    return Config<SpecialOffersConfig>().StarterPacksInShopEnabled && StarterPackTimeLeft() > TimeSpan{};
}

bool StoreContentSectionDataSummerPack::IsShown() const { return Seasons().ActiveSeasonalEventId == "TLE_Summer"; }

bool CollectionLimitedDisplayConditionData::IsDisplayed() const {
    if (*CollectionLimit < 0) return true;
    const int found = TotalFinds();
    // Both kinds include the limit itself: with a limit of 10, AvailableBefore lists the product
    // at 0 to 10 finds and AvailableAfter from 10 upwards.
    return CollectionLimitType == ::CollectionLimitType::AvailableBefore ? found <= *CollectionLimit
                                                                         : found >= *CollectionLimit;
}

bool NoAdsBundleDisplayConditionData::IsDisplayed() const {
    return IsActiveNoAdsOffer(NoAdsBundleService::TryGetActiveNoAdsBundleData(), NoAdsBundleProductData);
}

bool RemoveAdsForXDaysDisplayConditionData::IsDisplayed() const {
    return IsActiveNoAdsOffer(NoAdsService::TryGetActiveRemoveAdsForXDays(), ProductData);
}

bool TimeLimitedEventDisplayConditionData::IsDisplayed() const {
    return std::ranges::count(Seasons().Events, EventData.Get()) > 0;
}

bool TimeLimitedEventVariantsDataDisplayConditionData::IsDisplayed() const {
    return std::ranges::count(Seasons().Variants, VariantsData.Get()) > 0;
}

bool TimeLimitedOfferDisplayCondition::IsDisplayed() const { return Data && Data->IsActiveAndRunning(); }
