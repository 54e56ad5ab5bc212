// The journey mode, in which only the items that a customer has ordered can be found.
#pragma once

#include "ecs/feature.h"

class JourneyModeFeature : public Feature {
public:
    JourneyModeFeature();
};
