// Queries about time-limited events, including the one being played.
#pragma once

#include <vector>

#include "ecs/row.h"

struct TimeLimitedEventData;

// The list of all events.
struct TimeLimitedEvents {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLimitedEvents", .Unique = true};
    std::vector<const TimeLimitedEventData*> Value;
};
// The zero-based level of the event being played.
struct TimeLimitedEventCurrentLevel {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TimeLimitedEventCurrentLevel", .Unique = true, .Events = {{On::Added, 246}}};
    int Value = 0;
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

// Event levels are short, so a minimum time between ads may be enforced.
bool CanShowInterstitialOnLevelCompleted();

// Selects what ResetTimeLimitedEventProgress clears. It resets an event marked ResetIfStartedBefore6Months once half a
// year has passed.
struct EventProgress {
    bool Tickets = true, Rewards = true;
};
void ResetTimeLimitedEventProgress(const TimeLimitedEventData& event, EventProgress what = {});
