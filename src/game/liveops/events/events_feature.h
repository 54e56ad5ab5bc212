// The systems of the time-limited events. README.md tells how they work together.
#pragma once

#include "ecs/feature.h"

class TimeLimitedEventsFeature : public Feature {
public:
    TimeLimitedEventsFeature();
};

// Starts a run, leads it from level to level and pays its stars.
class EventRunFeature : public Feature {
public:
    EventRunFeature();
};

// The free tickets of the running season.
class SeasonalEventTicketsFeature : public Feature {
public:
    SeasonalEventTicketsFeature();
};
