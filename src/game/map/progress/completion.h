// What begins when a map has been filled, and what follows the last find.
#pragma once

#include "ecs/reactive.h"

class MapPopulatedSystem : public Reactive {
public:
    MapPopulatedSystem();
};

class MapCompleteSystem : public Reactive {
public:
    MapCompleteSystem();
};

// The next round is a new one.
class MapStartedUserDataSystem : public Reactive {
public:
    MapStartedUserDataSystem();
};
