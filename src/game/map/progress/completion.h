// These systems react to a map being populated and to its last find.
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

// Clears the map's saved Started flag, so that the next round counts as new.
class MapStartedUserDataSystem : public Reactive {
public:
    MapStartedUserDataSystem();
};
