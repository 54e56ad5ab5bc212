// What the player has done on all maps together, and what that opens early.
#pragma once

#include "base/tasks/scope.h"
#include "ecs/reactive.h"
#include "game/map/area_records.h"
#include "game/map/map_records.h"
#include "game/model/worlds/map_user_data.h"

// Keeps a value of the game's state over the sessions.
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

// Where enough finds open the next world, though the map is not complete.
class MapEarlyUnlockNextWorldSystem : public Reactive {
public:
    MapEarlyUnlockNextWorldSystem();
};
