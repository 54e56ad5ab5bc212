// The match against other players, in which items can be found only while a stage is running.
#pragma once

#include "ecs/feature.h"

class PvpFeature : public Feature {
public:
    PvpFeature();
};
