// Answers a map that was won: the praise over the map, the popups that lead on, and the badge on the home button.
#pragma once

#include "ecs/reactive.h"

class CelebrateMapSystem : public Reactive {
public:
    CelebrateMapSystem();
};
