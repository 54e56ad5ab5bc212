// These systems handle the requests to load, populate and restart a map.
#pragma once

#include "base/tasks/task.h"
#include "ecs/reactive.h"

class LoadMapSystem : public Reactive {
public:
    LoadMapSystem();
};

class MapRespawnSystem : public Reactive {
public:
    MapRespawnSystem();
};

// Populating takes several frames. MapPopulated is set in the frame after the last one.
class MapPopulateSystem : public Reactive {
public:
    MapPopulateSystem();

private:
    static Task<> Populate(Scope& run);

    Scope run{"population"};  // the current run
};
