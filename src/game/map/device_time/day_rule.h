// The rule that decides when a new day begins for everything that comes once a day: the gift, the daily set, free
// tickets and the welcome back. The calendar and the events go by UTC instead.
//
// A day begins at the first start, and when the local date becomes later than the last one seen, unless that date has
// begun before. So no date pays twice, and a clock that was once years ahead blocks nothing.
//
// Save the number of the day together with what was given on it:
//
//   if (LastGiftDay.Get() != CurrentDayNumber()) { Pay(); LastGiftDay.Set(CurrentDayNumber()); }
#pragma once

#include "base/core/clock.h"
#include "base/tasks/scope.h"
#include "ecs/reactive.h"

// Replaced when the saved data is loaded and when a day begins. Its event is for views.
struct CurrentDay {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CurrentDay", .Unique = true, .Events = {{On::Added, 480}}};
    int Number = 0;
};

// Counts the days that have begun for this player, from 1. It never goes down.
int CurrentDayNumber();

// The local date on which the current day began. It differs from today's after the clock was set back.
DateTime DateOfCurrentDay();

// Whether a date later than today's has begun: the clock is behind, or it was ahead on that date.
bool HasLaterDateBegun();

// Whether the latest step of the clock, which was so long, has skipped a date that had begun before.
bool HasSkippedBegunDate(TimeSpan step);

// Whether the current day is not the first, and none of the `days` dates before it has begun.
bool FollowsAbsenceOf(int days);

class DayRuleSystem : public Reactive {
public:
    DayRuleSystem();
    void Initialise();

private:
    Scope life{"day rule"};
};
