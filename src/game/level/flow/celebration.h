// Reacts to MapWon: plays the victory animation, opens the completion popups and sets the home button's badge.
#pragma once

#include "ecs/reactive.h"

class CelebrateMapSystem : public Reactive {
public:
    CelebrateMapSystem();
};
