// What the map knows of the daily challenges.
#pragma once

#include "ecs/row.h"

struct DailyEventMonthData;

// The month of the daily challenge being played, so that going home opens the calendar. Absent on other maps.
struct DailyEventMonthDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "DailyEventMonthData",
                                  .Unique = true,
                                  .Events = {{On::Added, 56}, {On::Removed, 57}}};
    const DailyEventMonthData* Value = nullptr;
};
// The day of that month, from 1.
struct DailyEventCurrentDay {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DailyEventCurrentDay", .Unique = true};
    int Value = 0;
};
