/*
 * Moves the clock through a chain of dates and zones and checks the day's number and the absence
 * rule after each. The steps share one history, so their order matters: each result depends on the
 * dates begun before it.
 */
#include "game/map/device_time/day_rule.h"

#include "app/hub/app_paused_service.h"
#include "game/map/device_time/device_time.h"
#include "game/model/progression/test_worlds.h"

namespace {

using namespace std::chrono_literals;

class DayRuleTest : public TestWorlds {};

TEST_F(DayRuleTest, BeginsEachDateOnce) {
    const struct {
        const char* Name;
        // A zone of 2 hours turns 23:00 into 01:00 of the next date, so day 3 in that zone is the
        // same local date as day 4 without it.
        int Day, ZoneHours;  // the clock stands at 23:00 UTC, so many days after the first start
        int Number;
        bool FollowsAbsence = false;
    } steps[] = {
        {"the first start", 0, 0, 1},
        {"a day on", 1, 0, 2},
        {"three days back begins nothing", -2, 0, 2},
        {"a date before the first start is new", -1, 0, 3, true},
        {"the first date has begun before", 0, 0, 3, true},
        {"so has the second", 1, 0, 3, true},
        {"the next new date", 2, 0, 4},
        {"years ahead", 1200, 0, 5, true},
        {"and back", 2, 0, 5, true},
        {"blocks nothing", 3, 0, 6},
        {"over midnight by zone", 3, 2, 7},
        {"back", 3, 0, 7},
        {"and over again", 3, 2, 7},
        {"the same date by the clock", 4, 0, 7},
        {"six dates missed", 11, 0, 8},
        {"seven dates missed", 19, 0, 9, true},
    };
    const DateTime start = std::chrono::sys_days(2027y / 1 / 10) + 23h;
    clock.SetDeviceTime(start);
    clock.SetUtcOffset({});
    data->Load();
    const Provided<AppPausedService> app;
    DeviceTimeSystem time;
    DayRuleSystem rule;
    rule.Initialise();
    for (const auto& step : steps) {
        clock.SetDeviceTime(start + std::chrono::days(step.Day));
        clock.SetUtcOffset(std::chrono::hours(step.ZoneHours));
        // The time system must run first, because its day tick is what the rule reacts to.
        time.Execute(contexts.Game);
        rule.Execute();
        EXPECT_EQ(CurrentDayNumber(), step.Number) << step.Name;
        // Day 11 looks back over days 4 to 10 and finds 4, so it follows no absence. Day 19 looks
        // over 12 to 18 and finds none.
        EXPECT_EQ(FollowsAbsenceOf(7), step.FollowsAbsence) << step.Name;
    }
}

}  // namespace
