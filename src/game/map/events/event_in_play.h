// The time-limited event that the current map belongs to, for the events and the ad breaks.
#pragma once

#include "ecs/row.h"
#include "game/map/tracking/mode_tracking_records.h"

struct TimeLimitedEventData;

// In seconds.
struct TimeSinceLastAdBreak {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeSinceLastAdBreak", .Unique = true};
    float Value = 0;
};

// Returns null if the current map belongs to no event.
const TimeLimitedEventData* EventInPlay();
bool IsOnLastLevelOfEvent();

// Whether an event is being played with fewer interstitials.
bool ShouldUseOptimizations();

// Event levels are short, so a minimum time between ads may be enforced.
bool CanShowInterstitialOnLevelCompleted();
