// The one way by which the game's events reach the attribution kit.
#pragma once

#include "base/core/the.h"
#include "base/tasks/signal.h"
#include "services/attribution/attribution.h"

class FendralAttribution {
public:
    void TrackEvent(const AttributionEvent& event) {
        The<Attribution>().TrackEvent(event);
        EventTracked.Raise(event);
    }
    Signal<const AttributionEvent&> EventTracked;
};
