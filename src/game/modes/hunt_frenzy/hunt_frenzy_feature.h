// Counts finds down to the next stage of the hunt frenzy, runs the stage, and decides its result.
#pragma once

#include "ecs/feature.h"

class HuntFrenzyFeature : public Feature {
public:
    HuntFrenzyFeature();
};
