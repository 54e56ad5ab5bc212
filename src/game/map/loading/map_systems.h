// The requests that begin, fill and restart a map.
#pragma once

#include "ecs/reactive.h"

class LoadMapSystem : public Reactive {
public:
    LoadMapSystem();
};

class MapRespawnSystem : public Reactive {
public:
    MapRespawnSystem();
};

// The map counts as populated from the next frame on.
class MapPopulateSystem : public Reactive {
public:
    MapPopulateSystem();
};
