// The calendar of daily challenges.
#pragma once

#include "ecs/row.h"

struct DailyEventMonthData;

// The month of the challenge in play; none where another map is played.
struct DailyEventMonthDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "DailyEventMonthData",
                                  .Unique = true,
                                  .Events = {{On::Added, 56}, {On::Removed, 57}}};
    const DailyEventMonthData* Value = nullptr;
};

// The player has looked at it.
struct DailyEventSeen {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyEventSeen", .Unique = true};
};
