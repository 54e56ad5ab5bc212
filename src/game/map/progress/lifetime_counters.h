// The player's totals over all maps, and the early unlocks that depend on them.
#pragma once

#include "base/tasks/scope.h"
#include "ecs/reactive.h"
#include "game/map/area_records.h"
#include "game/map/map_records.h"
#include "game/model/worlds/map_user_data.h"

// Saves a record's value whenever it changes, and restores it at the start.
template <class Record, const auto& saved>
class KeptSystem : public Reactive {
public:
    KeptSystem() : Reactive(Added<Record>(), [](GameEntity holder) { saved.Set(holder.Get<Record>().Value); }) {}
    void Initialise() {
        The<UserData>().WhenLoaded(life, [] { The<GameContext>().Replace(Record{saved.Get()}); });
    }

private:
    Scope life{"kept value"};
};
using TimeSinceLastCollectedItemSystem = KeptSystem<TimeSinceLastCollectedItem, saved::TimeSinceLastCollectedItem>;
using TimeSinceLastUnlockedAreaSystem = KeptSystem<TimeSinceLastUnlockedArea, saved::TimeSinceLastUnlockedArea>;

class TotalCollectedItemsInAllMapsUserDataSystem : public Reactive {
public:
    TotalCollectedItemsInAllMapsUserDataSystem();
    void Initialise();

private:
    Scope life{"all finds"};
};

class WorldAdditionalModesAccessibleUserDataSystem : public Reactive {
public:
    WorldAdditionalModesAccessibleUserDataSystem();
};

// Unlocks the next world after enough finds, before the map is complete.
class MapEarlyUnlockNextWorldSystem : public Reactive {
public:
    MapEarlyUnlockNextWorldSystem();
};
