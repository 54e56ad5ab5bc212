// Queries about time-limited events, including the one being played.
#pragma once

#include <vector>

#include "ecs/row.h"
#include "game/map/tracking/mode_tracking_records.h"

struct TimeLimitedEventData;

// The list of all events.
struct TimeLimitedEvents {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLimitedEvents", .Unique = true};
    std::vector<const TimeLimitedEventData*> Value;
};
struct TimeLimitedEventStarted {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLimitedEventStarted", .Events = {{On::Added, 250}}};
    const TimeLimitedEventData* EventData = nullptr;
};
// In seconds.
struct TimeSinceLastAdBreak {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeSinceLastAdBreak", .Unique = true};
    float Value = 0;
};

bool AreEventsUnlocked();

// Returns null if the current map belongs to no event.
const TimeLimitedEventData* EventInPlay();
bool IsOnLastLevelOfEvent();

// Whether an event is being played with fewer interstitials.
bool ShouldUseOptimizations();

// Event levels are short, so a minimum time between ads may be enforced.
bool CanShowInterstitialOnLevelCompleted();

// Selects what ResetTimeLimitedEventProgress clears. It resets an event marked ResetIfStartedBefore6Months once half a
// year has passed.
struct EventProgress {
    bool Tickets = true, Rewards = true;
};
void ResetTimeLimitedEventProgress(const TimeLimitedEventData& event, EventProgress what = {});
