// The journey mode: the player runs restaurants day by day, and finds the dishes that the customers order.
#pragma once

#include "ecs/feature.h"

class JourneyModeFeature : public Feature {
public:
    JourneyModeFeature();
};
