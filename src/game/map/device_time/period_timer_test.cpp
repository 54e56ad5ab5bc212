#include "game/map/device_time/period_timer.h"

#include "game/model/progression/test_worlds.h"

namespace {

using PeriodTimerTest = TestWorlds;
using std::chrono::days;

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
    const DateTime start = std::chrono::sys_days(std::chrono::year(2027) / 1 / 10);
    const PeriodTimer timer{"Test"};
    for (const auto& step : steps) {
        EXPECT_EQ(timer.TimeLeft(start, start + days(28), start + days(step.Day)), days(step.DaysLeft)) << step.Name;
    }
    timer.TimeLeft(start, start + days(28), start - days(9));
    timer.TimeLeft(start, start + days(28), start - days(2));
    timer.Begin();
    EXPECT_EQ(timer.TimeLeft(start, start + days(28), start - days(1)), days(28)) << "another period";
}

TEST_F(PeriodTimerTest, APeriodThatWasPaidWithTheClockAheadFollowsTheOneBefore) {
    const DateTime first = std::chrono::sys_days(std::chrono::year(2027) / 1 / 10), second = first + days(60);
    const PeriodTimer timer{"Test"};
    timer.Begin({first, first + days(7)});
    for (const auto& [day, daysLeft] : {std::pair{60, 7}, {1, 13}, {2, 12}, {8, 6}, {14, 0}, {61, 6}})
        EXPECT_EQ(timer.TimeLeft(second, second + days(7), first + days(day)), days(daysLeft)) << day;
}

}  // namespace
