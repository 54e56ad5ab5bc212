// Marks the areas in which everything has been found, and saves when the player has completed them.
#pragma once

#include "ecs/reactive.h"

class AreaCompleteSystem : public Reactive {
public:
    AreaCompleteSystem();
};
