// The calendar of daily challenges.
#pragma once

#include "ecs/feature.h"

class DailyEventsFeature : public Feature {
public:
    DailyEventsFeature();
};
