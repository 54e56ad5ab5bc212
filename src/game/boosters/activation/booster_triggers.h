// The triggers and filters that the boosters' reactive systems share.
#pragma once

#include "ecs/reactive.h"
#include "game/boosters/activation/booster_records.h"
#include "game/map/finds.h"
#include "game/map/item_records.h"
#include "game/map/map_records.h"
#include "game/model/products/consumable_data.h"

// The filter for Added<BoosterUsed>.
template <ConsumableType type>
bool IsUseOf(GameEntity used) {
    return used.Has<BoosterUsed>() && used.Get<BoosterUsed>().Booster->Type == type;
}

// The map is left, replaced by another one or begun anew. Use it with the filter Always.
inline auto MapExited() { return Removed<MapDataRecord>() | Removed<MapPopulated>() | Added<LevelLoading>(); }
