// The rules of premium maps: how far the player is, what they cost now, and the ways to unlock them.
#pragma once

#include <string>
#include <vector>

#include "game/economy/premium_maps/premium_map_records.h"
#include "game/model/worlds/premium_map_data.h"

struct ConsumableData;

// --- one premium map

bool IsUnlocked(const PremiumMapData& map);  // purchased by any method; the all-maps pass does not count
std::string TrackingName(const PremiumMapData& map);
std::string GetIconOfType(const PremiumMapData& map, PremiumMapImageType type);  // the key of a picture

int CurrentCollectedPremiumItems(const PremiumMapData& map);
bool AreAllPremiumItemsCollected(const PremiumMapData& map);
float NormalizedPremiumItemUnlockProgression(const PremiumMapData& map);  // from 0 to 1

// The reduced product during a sale or the end-of-content offer, and otherwise the one at the full price.
AssetRef<ProductData> ActiveProductData(const PremiumMapData& map);

void UnlockWithBattlePass(const PremiumMapData& map);

// The share that is saved, as a percentage rounded to tens with ties to even.
int DiscountPercentInTens(double fullPrice, double offeredPrice);

namespace PremiumMapService {

std::vector<const PremiumMapData*> PremiumMaps();  // also while the feature is switched off
std::vector<const WorldData*> GetPremiumWorlds();
const PremiumMapData* GetPremiumMapOfWorld(const WorldData& world);
const PremiumMapData* GetPremiumMapFromCurrency(const ConsumableData& item);

bool ArePremiumMapsEnabled();
bool ArePremiumMapFeatureEnabledAndActive();
const PremiumMapData* TryGetCurrentUnlockingInProgressPremiumMap();  // the first one that is not purchased
bool IsUserPlayingAnyPremiumMap();
bool IsPremiumMapSaleActive();

// Unlocks every map of which the player holds enough items. The items stay in the inventory.
void UnlockMapsWithCollectedItems();

void ShowIapPopup(const PremiumMapData& map, bool isTriggeredBySale = false);

}  // namespace PremiumMapService

// A reduced price for a limited time, offered once to a player who has completed all worlds.
namespace EndOfContentService {

bool IsOfferDue();
void StartOffer();
void ResetOffer();

const PremiumMapData* GetSelectedPremiumMap();  // null if none qualifies
bool CanShowTabSwipeLevelBannerForEndOfContent();
TimeSpan TimeLeft();
void ObserveClock();  // for the time left; call it each minute

}  // namespace EndOfContentService

// The map that the home screen's banner advertises, or null.
const PremiumMapData* PremiumMapForBanner();
