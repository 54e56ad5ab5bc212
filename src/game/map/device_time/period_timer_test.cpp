#include "game/map/device_time/period_timer.h"

#include "game/model/progression/test_worlds.h"

namespace {

using PeriodTimerTest = TestWorlds;
using std::chrono::days;

TEST_F(PeriodTimerTest, NoChangeOfTheClockProlongsThePeriod) {
    const struct {
        const char* Name;
        int Day, DaysLeft;  // the period lasts from day 0 to day 28
    } steps[] = {
        {"in time", 2, 26},        {"set back", -200, 28}, {"counts on from there", -192, 20},
        {"and runs out", -172, 0}, {"put right", 5, 23},   {"set back again", -180, 8},
        {"over", 30, -2},
    };
    const DateTime start = std::chrono::sys_days(std::chrono::year(2027) / 1 / 10);
    const PeriodTimer timer{"Test"};
    for (const auto& step : steps) {
        EXPECT_EQ(timer.TimeLeft(start, start + days(28), start + days(step.Day)), days(step.DaysLeft)) << step.Name;
    }
    timer.Begin();
    EXPECT_EQ(timer.TimeLeft(start, start + days(28), start - days(1)), days(28)) << "another period";
}

}  // namespace
