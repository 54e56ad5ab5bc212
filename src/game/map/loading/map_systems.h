// The requests that begin, fill and restart a map.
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

// Takes a few frames; in the one behind them the map counts as populated.
class MapPopulateSystem : public Reactive {
public:
    MapPopulateSystem();

private:
    static Task<> Populate(Scope& run);

    Scope run{"population"};  // the latest
};
