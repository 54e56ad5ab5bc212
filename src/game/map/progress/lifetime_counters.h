// The player's totals over all maps, and the early unlocks that depend on them.
#pragma once

#include "app/data/saved_record.h"
#include "game/map/area_records.h"
#include "game/map/map_records.h"

using TimeSinceLastCollectedItemSystem = UserDataSystem<TimeSinceLastCollectedItem>;
using TimeSinceLastUnlockedAreaSystem = UserDataSystem<TimeSinceLastUnlockedArea>;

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
