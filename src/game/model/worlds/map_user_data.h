// The saved values of each map. The keys must never change. {0} is replaced by the id of the map, or of the world,
// mode, tutorial or action where a comment says so.
#pragma once

#include "app/data/persistent.h"

#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace saved {

inline const Persistent<int> CompletedCount{"Game.Trovara.Map.{0}.CompletedCount"};
inline const Persistent<bool> Started{"Game.Trovara.Map.{0}.Started"};
inline const Persistent<int> StartTs{"Game.Trovara.Map.{0}.StartTs"};  // seconds since 1970 by the phone's clock
inline const Persistent<bool> Failed{"Game.Trovara.Map.{0}.Failed"};
inline const Persistent<bool> Played{"Game.Trovara.Map.{0}.Played"};
inline const Persistent<int> RandomSeed{"Game.Trovara.Map.{0}.RandomSeed", -1};
inline const Persistent<float> TimeModeCountdown{"Game.Trovara.Map.{0}.TimeModeCountdown"};  // seconds
inline const Persistent<int> Variation{"Game.Trovara.Map.{0}.Variation"};
inline const Persistent<bool> HasPendingNotifications{"Game.Trovara.Map.{0}.HasPendingNotifications"};

inline const Persistent<bool> ModeTutorialDone{"Game.Trovara.Map.{0}.TutorialComplete"};   // mode
inline const Persistent<bool> TutorialDone{"Game.Trovara.Tutorial.{0}.TutorialComplete"};  // tutorial

inline const Persistent<bool> Purchased{"Game.Trovara.Map.{0}.Purchased"};  // world
inline const Persistent<int> PurchaseMethod{"Game.Trovara.Map.{0}.PurchaseMethod"};
inline const Persistent<bool> EarlierUnlocked{"Game.Trovara.World.{0}.EarlierUnlocked"};
inline const Persistent<bool> OpeningSeen{"Game.Trovara.World.{0}.OpeningSeen"};  // on the home screen
inline const Persistent<bool> AdditionalModesAccessible{"Game.Trovara.World.{0}.AdditionalModesAccessible"};
inline const Persistent<bool> PremiumMapHasPendingNotifications{"Game.Trovara.PremiumMap.{0}.HasPendingNotifications"};

// When all of the area was last found, on whichever of its maps. In UTC.
inline const Persistent<DateTime> AreaCompletedDateTime{"Game.Trovara.Areas.{0}.CompletedDateTime"};  // area

// The end of the all-maps pass, in local time.
inline const Persistent<DateTime> AllMapsExpirationDate{"Game.Trovara.AccessToAllMapsForXDays.ExpirationDate"};

// Totals over all maps.
inline const Persistent<int> GlobalMapLevel{"Game.Trovara.GlobalMapLevel"};  // rounds begun
inline const Persistent<int> TotalCollectedItemsInAllMaps{"Game.Trovara.TotalCollectedItemsInAllMaps"};

inline const Persistent<bool> MenuDiscovered{"Game.Trovara.Menu.Discovered"};  // the home screen was open once
inline const Persistent<bool> PersistentActionPerformed{"Game.Trovara.PersistentActionPerformed.{0}"};  // action

}  // namespace saved

// A found item, identified by its index in the area's list in the level design.
struct CollectedItemData {
    std::string Id;
    int Index = 0;
    int BatchIndex = 0;

    friend bool operator==(const CollectedItemData&, const CollectedItemData&) = default;
};

std::vector<CollectedItemData> CollectedItems(std::string_view mapId, std::string_view areaId);
std::set<std::pair<std::string, int>> CollectedItemPlaces(std::string_view mapId, std::string_view areaId);
void SetCollectedItems(std::string_view mapId, std::string_view areaId, std::vector<CollectedItemData> items);
void ClearCollectedItems(std::string_view mapId, std::string_view areaId);
