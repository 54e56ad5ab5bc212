// What the modes and live operations tell analytics about themselves. They set these records before they request
// their map or create their items, and keep them up to date.
#pragma once

#include <optional>
#include <string>

#include "ecs/row.h"
#include "game/map/daily_records.h"

// The zero-based level of the event being played.
struct TimeLimitedEventCurrentLevel {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TimeLimitedEventCurrentLevel", .Unique = true, .Events = {{On::Added, 246}}};
    int Value = 0;
};
struct TimeLimitedEventTracking {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TimeLimitedEventTracking", .Unique = true};
    std::string AssetName;  // of the event being played, as "TimeLimitedEvent_WeekendHunt"
};

struct PvpTracking {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PvpTracking", .Unique = true};
    int TotalMatchesPlayed = 0;
};

// Present while a journey level is played.
struct JourneyTracking {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "JourneyTracking", .Unique = true};
    int MapIndex = 0, MapStepIndex = 0, MapStepTotalIndex = 0;  // zero-based
    int Duration = 0;                                           // of the step, in seconds
    int Goal = 0, DepartedCustomers = 0;
    std::optional<int> Stars;  // only in the upgradable version
    bool TracksExit = false;   // leaving the level is reported as "exit"
};

// On an item of a hunt frenzy.
struct HuntFrenzyItemTracking {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HuntFrenzyItemTracking"};
    std::string EventItemTrackingId;
};

// On an item of a daily set. Its find is reported only while there is a quest.
struct DailyCollectionsItemTracking {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyCollectionsItemTracking"};
};
struct DailyCollectionsQuestTracking {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyCollectionsQuestTracking", .Unique = true};
    std::string Id;
    int CollectedAmount = 0;
};
