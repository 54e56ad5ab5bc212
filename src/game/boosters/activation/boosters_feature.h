// Boosters, from the tap on their button to what they do.
#pragma once

#include "ecs/feature.h"

class BoostersFeature : public Feature {
public:
    BoostersFeature();
};
