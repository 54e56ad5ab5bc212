// Boosters, from the request to use one to its end. Each booster's own behaviour is in its folder.
#pragma once

#include "ecs/feature.h"

struct BoosterData;

// False while using it would do nothing: the magnifying glass needs an item to show.
bool CanBeUsed(const BoosterData& booster);

class BoostersFeature : public Feature {
public:
    BoostersFeature();
};
