/*
 * Compares the total number of finds with the requirement of each locked area after every batch of
 * collected items, and unlocks those that have reached it.
 */
#include "game/map/areas/area_unlocking.h"

#include "game/map/area_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/map_queries.h"

namespace {

void OpenAreas() {
    const int found = FoundCount();
    for (const GameEntity area : Game().Group(PlayableAreaMatcher)) {
        // Reaching the number is enough: with 20 found, a requirement of 20 opens and one of 21
        // stays locked.
        if (!area.Has<AreaLocked>() || found < area.Get<AreaUnlockCollectCountRequirement>().Value) continue;
        area.Set<AreaLocked>(false);
        Game().Replace(TimeSinceLastUnlockedArea{0});
        UpdateMoveAreaBounds();
        area.Set<AreaJustUnlocked>(true);
    }
}

}  // namespace

AreaUnlockCollectedItemsSystem::AreaUnlockCollectedItemsSystem()
    : Reactive(Added<Collected>(), [](std::span<const GameEntity>) { OpenAreas(); }) {}
