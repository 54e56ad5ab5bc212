/*
 * Steps a clock forwards, backwards and far off, and checks how many days a PeriodTimer has left
 * each time. Each step runs the time system and the day rule, lets the timer observe the new time
 * and then asks it. The rows of a test share what the timer has saved, so their order matters.
 */
#include "game/map/device_time/period_timer.h"

#include "app/hub/app_paused_service.h"
#include "game/map/device_time/day_rule.h"
#include "game/map/device_time/device_time.h"
#include "game/model/progression/test_worlds.h"

namespace {

using std::chrono::days;

// The clock stands at day 0.
class PeriodTimerTest : public TestWorlds {
protected:
    // The clock is set before the data is loaded and the day rule starts, so that both begin at
    // day 0.
    PeriodTimerTest() {
        clock.SetDeviceTime(Day(0));
        clock.SetUtcOffset({});
        data->Load();
        dayRule.Initialise();
    }

    static DateTime Day(int number) { return std::chrono::sys_days(std::chrono::year(2027) / 1 / 10) + days(number); }

    void SetClock(int day) {
        clock.SetDeviceTime(Day(day));
        time.Execute(contexts.Game);
        dayRule.Execute();
    }

    // What is left after that step of the clock.
    TimeSpan Step(Period period, int day) {
        SetClock(day);
        timer.TimeLeft(period, Day(day + 1));  // asking changes nothing
        timer.Observe(period, Day(day));
        return timer.TimeLeft(period, Day(day));
    }

    const Provided<AppPausedService> app;
    DeviceTimeSystem time;
    DayRuleSystem dayRule;
    const PeriodTimer timer{"Test"};
};

TEST_F(PeriodTimerTest, ChangesOfTheClockNeitherEndThePeriodNorRenewIt) {
    const struct {
        const char* Name;
        int Day, DaysLeft;  // the period lasts from day 0 to day 28
    } steps[] = {
        {"in time", 2, 26},
        {"ahead", 400, -372},
        {"put right", 3, 25},
        {"behind", -2000, 28},
        {"counts on from there", -1992, 20},
        {"still behind, by another year", -365, 20},
        {"and back", -400, 20},
        {"counts on", -390, 10},
        {"and runs out", -380, 0},
        {"for good", -300, 0},
        {"put right", 5, 23},
        {"behind again, without a renewal", -180, 0},
        {"over", 30, -2},
    };
    // Day -2000 gives all 28 days. The 8 days to -1992 leave 20; the leap to -365 is longer than
    // the period, so it takes nothing.
    for (const auto& step : steps) EXPECT_EQ(Step({Day(0), Day(28)}, step.Day), days(step.DaysLeft)) << step.Name;
}

TEST_F(PeriodTimerTest, APeriodThatWasPaidWithTheClockAheadFollowsTheOneBefore) {
    SetClock(60);
    timer.Begin(Day(60), {Day(0), Day(7)});
    // On day 1 the earlier period has 6 of its 7 days left: 6 + 7 = 13. On day 61 the new dates
    // hold again: 67 - 61 = 6.
    for (const auto& [day, daysLeft] : {std::pair{60, 7}, {1, 13}, {2, 12}, {8, 6}, {14, 0}, {61, 6}})
        EXPECT_EQ(Step({Day(60), Day(67)}, day), days(daysLeft)) << day;
}

// It began on day -20. The clock had been ahead once, so day 90 has begun before, too.
TEST_F(PeriodTimerTest, APeriodThatWasPaidWithTheClockBehindGoesOnWhenThatIsPutRight) {
    const struct {
        const char* Name;
        int Day, DaysLeft;
    } steps[] = {
        {"counts", -17, 25},  {"put right", 4, 25},  {"counts on", 5, 24}, {"behind again, without a renewal", -10, 24},
        {"put right", 6, 24}, {"counts on", 20, 10}, {"over", 31, -1},
    };
    for (const int day : {1, 90, 2, -20}) SetClock(day);
    timer.Begin(Day(-20));
    // From -17 to 4 the 25 days stay, so the end moves from day 8 to 29. The step from -10 to 6
    // moves it to 30.
    for (const auto& step : steps) EXPECT_EQ(Step({Day(-20), Day(8)}, step.Day), days(step.DaysLeft)) << step.Name;
}

}  // namespace
