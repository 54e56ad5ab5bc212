/*
 * Answers which premium maps are locked, in progress, reduced in price or worth a banner, and
 * unlocks those whose items have been collected. Nearly all answers are worked out afresh from the
 * config list, the purchased worlds and the device time, so there is no cache to refresh. The
 * end-of-content offer is the exception: StartOffer saves the chosen world and its time, and from
 * then on GetSelectedPremiumMap keeps to that world. Its time left feeds into the product price
 * and the choice of banner, so those two change together when it runs out.
 */
#include "game/economy/premium_maps/premium_map_service.h"

#include <algorithm>
#include <cmath>

#include "app/config/config.h"
#include "app/tracking/tracking.h"
#include "base/core/enums.h"
#include "base/core/log.h"
#include "game/economy/inventory_records.h"
#include "game/economy/map_purchases/map_purchases.h"
#include "game/economy/purchases/iap_history.h"
#include "game/economy/tracking/trovara_tracking.h"
#include "game/map/device_time/device_time.h"
#include "game/map/device_time/period_timer.h"
#include "game/map/map_service.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"PremiumMaps"};

const Persistent<std::string> OfferedWorld{"Game.Trovara.EndOfContent.World"};       // exists once the popup was shown
const Persistent<double> OfferSecondsLeft{"Game.Trovara.EndOfContent.SecondsLeft"};  // at this time:
const Persistent<DateTime> OfferCountedAt{"Game.Trovara.EndOfContent.CountedAt"};
const PeriodTimer OfferTimer{"Game.Trovara.EndOfContent.BeforeStart"};

// The period begins when the seconds were counted: 48 hours are saved as 172800 seconds and end
// that long after OfferCountedAt.
Period OfferPeriod() {
    const std::chrono::duration<double> length(OfferSecondsLeft.Get());
    return {OfferCountedAt.Get(), OfferCountedAt.Get() + std::chrono::duration_cast<TimeSpan>(length)};
}

const TrovaraPremiumMapsConfig& Settings() { return Config<TrovaraPremiumMapsConfig>(); }

// The first match in config order wins, so the order of PremiumMapDatas decides which map is in
// progress and which one the end-of-content offer picks. Without the config there is no match.
template <class Matches>
const PremiumMapData* FirstMap(Matches matches) {
    if (!Maybe<const TrovaraPremiumMapsConfig>()) return nullptr;
    for (const AssetRef<PremiumMapData>& map : Settings().PremiumMapDatas) {
        if (matches(*map)) return map.Get();
    }
    return nullptr;
}

// The first test also proves that the config exists, which Settings needs.
bool IsEndOfContentEnabled() { return PremiumMapService::ArePremiumMapsEnabled() && Settings().EndOfContentEnabled; }

}  // namespace

bool IsUnlocked(const PremiumMapData& map) { return IsPurchased(*map.WorldData); }

std::string TrackingName(const PremiumMapData& map) { return UnderscoreCase(ReplaceAll(map.WorldData->Name, " ", "")); }

std::string GetIconOfType(const PremiumMapData& map, PremiumMapImageType type) {
    const std::string& icon = map.WorldData->IconRef.Key;
    switch (type) {
        case PremiumMapImageType::ICON:
            return icon;
        case PremiumMapImageType::BANNER:
            // A map without its own picture for this place shows the icon of its world.
            return map.BannerImageRef ? map.BannerImageRef.Key : icon;
        case PremiumMapImageType::IAP_AREA:
            return map.IapAreaImageRef ? map.IapAreaImageRef.Key : icon;
    }
    logger.Error("Premium Map image type {} not implemented", static_cast<int>(type));
    return icon;
}

int CurrentCollectedPremiumItems(const PremiumMapData& map) {
    // Before the inventory exists, or for a map without an item currency, the count is 0.
    const bool canCount = map.PremiumItemCurrencyData && Game().Has<Inventory>();
    return canCount ? HeldAmount(map.PremiumItemCurrencyData->Type) : 0;
}

bool AreAllPremiumItemsCollected(const PremiumMapData& map) {
    // A requirement of 0 is met even when nothing is held.
    return CurrentCollectedPremiumItems(map) >= *map.PremiumItemsRequiredToUnlock;
}

float NormalizedPremiumItemUnlockProgression(const PremiumMapData& map) {
    const int required = map.PremiumItemsRequiredToUnlock;
    // Also keeps a zero from becoming the divisor.
    if (!map.UnlockWithPremiumItems || required <= 0) return 0;
    // Items beyond the requirement do not push the bar past its end: 30 of 20 counts as 20 of 20,
    // and 5 of 20 gives 0.25.
    return Ratio(std::min(CurrentCollectedPremiumItems(map), required), required);
}

AssetRef<ProductData> ActiveProductData(const PremiumMapData& map) {
    if (map.IAPProductDatas.empty()) return {};
    // The list runs from the full price to the reduced one; with a single product both are the
    // same. A sale reduces all maps, the end-of-content offer only its own.
    const bool isReduced = PremiumMapService::IsPremiumMapSaleActive() ||
                           (EndOfContentService::CanShowTabSwipeLevelBannerForEndOfContent() &&
                            EndOfContentService::GetSelectedPremiumMap() == &map);
    return isReduced ? map.IAPProductDatas.back() : map.IAPProductDatas.front();
}

void UnlockWithBattlePass(const PremiumMapData& map) {
    // A map that is already owned keeps the purchase method it was recorded with.
    if (!IsUnlocked(map)) SetMapPurchased(*map.WorldData, MapPurchaseMethod::BattlePass);
}

// Whole cents keep a tie exact, which binary fractions would not.
int DiscountPercentInTens(double fullPrice, double offeredPrice) {
    const long long full = std::llround(fullPrice * 100), offered = std::llround(offeredPrice * 100);
    // Without a real reduction there is nothing to show, and a full price of 0 must not reach the
    // division.
    if (full <= 0 || offered >= full) return 0;
    const auto [tenths, rest] = std::lldiv((full - offered) * 10, full);
    // Rounds to the nearest ten, and a tie to the even one. From 9.99 to 6.49: 3500 / 999 is 3,
    // rest 503, and 1006 > 999 gives 40. From 10.00 to 7.50 the rest is exactly half and 2 is
    // even, so 20; from 10.00 to 6.50 the 3 is odd, so 40.
    const bool roundsUp = rest * 2 > full || (rest * 2 == full && tenths % 2 == 1);
    return static_cast<int>(tenths + roundsUp) * 10;
}

namespace PremiumMapService {

std::vector<const PremiumMapData*> PremiumMaps() {
    std::vector<const PremiumMapData*> maps;
    if (!Maybe<const TrovaraPremiumMapsConfig>()) return maps;
    for (const AssetRef<PremiumMapData>& map : Settings().PremiumMapDatas) maps.push_back(map.Get());
    return maps;
}

std::vector<const WorldData*> GetPremiumWorlds() {
    std::vector<const WorldData*> worlds;
    for (const PremiumMapData* map : PremiumMaps()) worlds.push_back(map->WorldData.Get());
    return worlds;
}

const PremiumMapData* GetPremiumMapOfWorld(const WorldData& world) {
    // Compares addresses, so the world must be the loaded asset itself and not a copy.
    return FirstMap([&](const PremiumMapData& map) { return map.WorldData.Get() == &world; });
}

const PremiumMapData* GetPremiumMapFromCurrency(const ConsumableData& item) {
    return FirstMap([&](const PremiumMapData& map) { return map.PremiumItemCurrencyData.Get() == &item; });
}

bool ArePremiumMapsEnabled() { return Maybe<const TrovaraPremiumMapsConfig>() && Settings().PremiumMapsEnabled; }

bool ArePremiumMapFeatureEnabledAndActive() { return ArePremiumMapsEnabled() && Game().Has<PremiumMapFeatureActive>(); }

const PremiumMapData* TryGetCurrentUnlockingInProgressPremiumMap() {
    if (!ArePremiumMapsEnabled()) return nullptr;
    // One map at a time is in progress: the next comes up once this one is unlocked.
    return FirstMap([](const PremiumMapData& map) { return !IsUnlocked(map); });
}

bool IsUserPlayingAnyPremiumMap() {
    const MapData* map = CurrentMap();
    return map && map->WorldData && IsPremium(*map->WorldData);
}

bool IsPremiumMapSaleActive() {
    const auto* sale = Game().Find<PremiumMapSaleSpan>();
    if (!sale || !ArePremiumMapsEnabled()) return false;
    const DateTime now = DeviceTimeUtc();
    // The start belongs to the sale, the end does not. A player with any purchase in the history
    // gets no sale.
    return sale->Start <= now && now < sale->End && !IapHistoryService::HasPurchasedAny();
}

void UnlockMapsWithCollectedItems() {
    if (!ArePremiumMapsEnabled()) return;
    for (const PremiumMapData* map : PremiumMaps()) {
        // Skipping unlocked maps makes it harmless to call this again after each change of the
        // inventory.
        if (!map->UnlockWithPremiumItems || IsUnlocked(*map) || !AreAllPremiumItemsCollected(*map)) continue;
        SetMapPurchased(*map->WorldData, MapPurchaseMethod::PremiumItems);
        // The map is unlocked even when there is no tracking to report it to.
        if (!Maybe<Tracking>()) continue;
        TrackTrovaraCurrencySpend(NameOf(map->PremiumItemCurrencyData->Type), map->PremiumItemsRequiredToUnlock, 0,
                                  TrackingName(*map) + "_map_unlock");
    }
}

void ShowIapPopup(const PremiumMapData& map, bool isTriggeredBySale) {
    // Allows one such popup at a time; one already marked Destroyed does not block the next.
    if (!Game().Group(All<PremiumMapIAPPop>().None<Destroyed>()).IsEmpty()) return;
    const GameEntity popup = CreateGamePopup("PremiumMapIapPopup", PremiumMap{&map}, PremiumMapIAPPop{});
    popup.Set<PremiumMapSaleTriggeredPopUp>(isTriggeredBySale);
}

}  // namespace PremiumMapService

namespace EndOfContentService {

bool IsOfferDue() {
    // The saved world remains after the time has run out, so the offer is not due again until
    // ResetOffer deletes it.
    if (OfferedWorld.Exists() || !GetSelectedPremiumMap()) return false;
    return CompletedWorldsCount(ProgressionType::Default) == std::ssize(WorldsOnProgression(ProgressionType::Default));
}

void StartOffer() {
    // The map must be chosen before its world is saved, since the save changes how
    // GetSelectedPremiumMap chooses. Callers ask IsOfferDue first: a second start while the map is
    // still locked would give the full time again.
    const PremiumMapData* map = GetSelectedPremiumMap();
    if (!map) return;
    OfferedWorld.Set(map->WorldData->Id);
    OfferSecondsLeft.Set(Settings().EndOfContentOfferHours * 3600.0);
    OfferCountedAt.Set(DeviceTimeUtc());
    OfferTimer.Begin(DeviceTimeUtc());
}

void ResetOffer() {
    OfferedWorld.Delete();
    OfferSecondsLeft.Delete();
    OfferCountedAt.Delete();
}

const PremiumMapData* GetSelectedPremiumMap() {
    if (!IsEndOfContentEnabled()) return nullptr;
    return FirstMap([](const PremiumMapData& map) {
        // Once the offered map is unlocked this finds nothing, which ends the offer instead of
        // moving it to another map.
        if (OfferedWorld.Exists()) return map.WorldData->Id == OfferedWorld.Get() && !IsUnlocked(map);
        return map.UnlockWithIAP && !IsUnlocked(*map.WorldData);
    });
}

bool CanShowTabSwipeLevelBannerForEndOfContent() { return TimeLeft() > TimeSpan{}; }

TimeSpan TimeLeft() {
    // Without a saved world there is no period to measure, so the answer is zero.
    if (!OfferedWorld.Exists() || !GetSelectedPremiumMap()) return {};
    return std::max(OfferTimer.TimeLeft(OfferPeriod(), DeviceTimeUtc()), TimeSpan{});
}

void ObserveClock() { OfferTimer.Observe(OfferPeriod(), DeviceTimeUtc()); }

}  // namespace EndOfContentService

const PremiumMapData* PremiumMapForBanner() {
    // The end-of-content offer goes first and does not need PremiumMapFeatureActive.
    if (EndOfContentService::CanShowTabSwipeLevelBannerForEndOfContent()) {
        return EndOfContentService::GetSelectedPremiumMap();
    }
    if (!PremiumMapService::ArePremiumMapFeatureEnabledAndActive()) return nullptr;
    const PremiumMapData* map = PremiumMapService::TryGetCurrentUnlockingInProgressPremiumMap();
    // If the map in progress is hidden while locked, there is no banner at all; a later map does
    // not take its place.
    return map && map->IsVisibleWhenLocked ? map : nullptr;
}
