// Whether the player is free of ads, and which way to remove them is on offer: for good, for some days, or in a bundle.
// The store hears of changes by AdService::AdsDisabledChanged and RemoveAdsXDaysStateChanged.
#pragma once

#include <optional>

#include "base/core/clock.h"
#include "ecs/row.h"

struct ProductData;

// On a new entity when a period without ads starts or ends.
struct RemoveAdsXDaysStateChanged {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "RemoveAdsXDaysStateChanged",
                                  .Events = {{On::Added, 170}},
                                  .Cleanup = {Ends::Entity, 29}};
};

namespace NoAdsService {

bool IsNoAdsActiveOnUserdata();  // for good or for a period; AdService::AdsDisabled asks it
bool IsPermanentNoAdsActiveOnUserdata();
bool IsAnyRemoveAdsForXDaysOnUserdata();
std::optional<TimeSpan> TimeLeftWithoutAds();       // nothing unless a period runs
bool BringsNoMoreDays(const ProductData& product);  // a period runs that lasts about as long as the product's

bool IsRemoveAdsForXDaysFeatureActive();
const ProductData* TryGetActiveRemoveAdsForXDays();  // null while the timed offer is off

// What a booster shop sells in its no-ads cell: the bundle, else the timed product, else the permanent one.
const ProductData* GetOfferedProduct();

void RemoveAdsPermanently();
void BeginPeriod(std::chrono::days length);  // replaces a running one
bool EndPeriodOrGoOn();                      // by the clock; returns whether the state has changed

}  // namespace NoAdsService

namespace NoAdsBundleService {

bool IsNoAdsBundleExperimentsActive();
bool IsComparableOfferActiveOnPopup();  // the popup shows the plain product beside the bundle
bool IsPermanentNoAdsOnActiveOnStore();
bool IsXmasReskinActive();
const ProductData* GetPermanentNoAdsProduct();
const ProductData* TryGetActiveNoAdsBundleData();
const ProductData* TryGetDiscountedNoAdsBundleProduct();  // for players who installed the game long enough ago

}  // namespace NoAdsBundleService
