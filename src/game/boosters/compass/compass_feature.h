// The compass: for a while its needle points at an item that is still to find. Finds unlock it, and a tutorial
// introduces it.
#pragma once

#include "ecs/feature.h"

class CompassFeature : public Feature {
public:
    CompassFeature();
};
