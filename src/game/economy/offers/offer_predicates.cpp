/*
 * Builds named tests of the map in play and of the finds so far. Each factory returns a Predicate
 * with a name and a function, and some add a second function that puts the current numbers into
 * words. Limits are captured by value while the game's state is read at each call, so a predicate
 * can be kept and asked again as the player moves on.
 */
#include "game/economy/offers/offer_predicates.h"

#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/worlds/world_data.h"

// -1 if the world in play is not on its mode's progression.
static int IndexOnProgression(const MapData& map) {
    const std::vector<const WorldData*> worlds = WorldsOnProgression(ProgressionTypeOrDefault(ModeOf(map).Type));
    const auto found = std::ranges::find(worlds, map.WorldData.Get());
    return found == worlds.end() ? -1 : static_cast<int>(found - worlds.begin());
}

static int UnlockedAreasCount() { return static_cast<int>(Game().Group(UnlockedAreaMatcher).Count()); }

Predicate IsMainFlowPredicate() {
    // IsPlayingMap has to come first, as CurrentMap is dereferenced right after it.
    return {"IsMainFlowPredicate", [] { return IsPlayingMap() && CurrentMap()->WorldData && IsMainFlow(); }};
}

Predicate HasNextWorldPredicate() { return {"HasNextWorldPredicate", HasNextWorld}; }

Predicate HasEqualOrLessItemsToCollectToCompleteMapPredicate(int threshold) {
    return {"HasEqualOrLessItemsToCollectToCompleteMapPredicate", [=] { return ItemsLeftToFind() <= threshold; },
            [=] { return fmt::format("Left to complete map: {}. Threshold: {}", ItemsLeftToFind(), threshold); }};
}

Predicate HasCollectedEnoughItemsInAllMapsPredicate(int count) {
    return {"HasCollectedEnoughItemsInAllMapsPredicate", [=] { return TotalFinds() >= count; },
            [=] { return fmt::format("To collect: {}. Collected {}", count, TotalFinds()); }};
}

Predicate MainFlowMapAndAreaCompletedPredicate(int mapIndex, int areaCount) {
    return {"MainFlowMapAndAreaCompletedPredicate",
            [=] {
                if (!IsPlayingMap()) return false;
                const int index = IndexOnProgression(*CurrentMap());
                // With mapIndex 2 and areaCount 3, index 3 passes at once, index 2 needs a fourth
                // unlocked area, and index 1 fails. A world off the progression has index -1 and
                // fails for any mapIndex from 0 up.
                return index > mapIndex || (index == mapIndex && UnlockedAreasCount() > areaCount);
            },
            [=]() -> std::string {
                if (!IsPlayingMap()) return "Current world data not found";
                const int index = IndexOnProgression(*CurrentMap());
                if (index != mapIndex) {
                    return fmt::format("Map index to complete {}. Completed maps {}.", mapIndex, index);
                }
                // The newest unlocked area counts as not yet completed: 4 unlocked are shown as 3
                // completed.
                return fmt::format("On this map, area index to complete {}. Completed areas {}.", areaCount,
                                   UnlockedAreasCount() - 1);
            }};
}
