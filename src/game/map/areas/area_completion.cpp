/*
 * Marks every playable area as complete once all of its items are collected. The check runs when
 * something is collected and again when the map becomes populated. The completion time is saved
 * only if a new find is in the batch that woke the system, so loading an area that was finished
 * earlier keeps its old time.
 */
#include "game/map/areas/area_completion.h"

#include <algorithm>

#include "game/map/device_time/device_time.h"
#include "game/map/finds.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/model/worlds/map_user_data.h"

namespace {

bool IsAllFound(GameEntity area) {
    const std::vector<GameEntity> items = ItemsInArea(area.Get<AreaId>().Value);
    // all_of is true for an empty list, so without the first test an area with no items would be
    // complete at once.
    return !items.empty() && std::ranges::all_of(items, &GameEntity::Has<Collected>);
}

// An area may also be complete already when its map has been loaded.
void CompleteAreas(std::span<const GameEntity> changed) {
    const GameContext& game = Game();
    if (!game.Has<MapPopulated>()) return;
    const bool isByNewFind = std::ranges::any_of(changed, IsNewFind);
    for (const GameEntity area : game.Group(PlayableAreaMatcher)) {
        if (area.Has<AreaComplete>() || !IsAllFound(area)) continue;
        area.Set<AreaComplete>(true);
        if (isByNewFind) saved::AreaCompletedDateTime[area.Get<AreaId>().Value].Set(DeviceTimeUtc());
    }
}

}  // namespace

AreaCompleteSystem::AreaCompleteSystem()
    : Reactive(Added<Collected>() | Added<MapPopulated>(), Always, CompleteAreas) {}
