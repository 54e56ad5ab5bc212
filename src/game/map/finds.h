// Filters for systems that react to Added<Collected>. A feature adds its own terms to one of them:
//
//   Reactive(Added<Collected>(), [](GameEntity item) { return IsItemFind(item) && IsPvpEnabled(); }, Count)
#pragma once

#include "ecs/entity.h"
#include "game/map/item_records.h"
#include "game/map/pickup_records.h"

// The player has just found it, whatever it is. A find that is restored from the save does not count.
inline bool IsNewFind(GameEntity thing) { return thing.Has<Collected>() && !thing.Has<Initializing>(); }

// The same for a booster or another consumable that lay on the map.
inline bool IsPickupFind(GameEntity thing) { return IsNewFind(thing) && thing.Has<CollectableConsumable>(); }

// The same for an item of the map's list: no pickup, no hidden coin and nothing that a mode has added.
inline bool IsItemFind(GameEntity thing) {
    return IsNewFind(thing) && thing.Has<Collectable>() && thing.Has<ItemId>() && !thing.Has<CollectableConsumable>();
}
