// Questions about events that last a limited time, and about the one whose level is played.
#pragma once

#include <vector>

#include "ecs/row.h"

struct TimeLimitedEventData;

// All that there are.
struct TimeLimitedEvents {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLimitedEvents", .Unique = true};
    std::vector<const TimeLimitedEventData*> Value;
};
// Of the event in play; the first is 0.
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

// Null where the map in play belongs to none.
const TimeLimitedEventData* EventInPlay();
bool IsOnLastLevelOfEvent();

// Levels of events are short: ads between them may be kept apart.
bool MayShowAdAfterLevel();

// An event that comes again after half a year begins anew, where it is marked so.
struct EventProgress {
    bool Tickets = true, Rewards = true;
};
void ResetOldProgress(const TimeLimitedEventData& event, EventProgress what = {});
