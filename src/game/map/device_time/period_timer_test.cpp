#include "game/map/device_time/period_timer.h"

#include "game/map/device_time/day_rule.h"
#include "game/map/device_time/device_time.h"
#include "game/model/progression/test_worlds.h"

namespace {

using std::chrono::days;

const DateTime FirstDay = std::chrono::sys_days(std::chrono::year(2027) / 1 / 10);

TEST(ReadPeriod, ChangesOfTheClockNeitherEndThePeriodNorRenewIt) {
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
    PeriodReading reading;
    for (const auto& step : steps) {
        reading = ReadPeriod({FirstDay, FirstDay + days(28)}, reading.Errors, FirstDay + days(step.Day), {});
        EXPECT_EQ(reading.Left, days(step.DaysLeft)) << step.Name;
    }
}

TEST(ReadPeriod, APeriodThatWasPaidWithTheClockAheadFollowsTheOneBefore) {
    const DateTime start = FirstDay + days(60);
    PeriodReading reading{.Errors = {.SeenAt = start, .PeriodBefore = {FirstDay, FirstDay + days(7)}}};
    for (const auto& [day, daysLeft] : {std::pair{60, 7}, {1, 13}, {2, 12}, {8, 6}, {14, 0}, {61, 6}}) {
        reading = ReadPeriod({start, start + days(7)}, reading.Errors, FirstDay + days(day), {});
        EXPECT_EQ(reading.Left, days(daysLeft)) << day;
    }
}

TEST(ReadPeriod, APeriodThatWasPaidWithTheClockBehindFollowsTheClock) {
    constexpr KnownDates StillBehind{.AnyLater = true}, PutRight{}, PutRightButOnceAhead{true, true};
    const struct {
        const char* Name;
        int Day;
        KnownDates Known;
        int DaysLeft;  // the period lasts from day 0 to day 7
    } steps[] = {
        {"counts", 2, StillBehind, 5},
        {"put right, but a later date has begun", 50, PutRightButOnceAhead, 5},
        {"counts on", 51, StillBehind, 4},
        {"behind again, without a renewal", 1, StillBehind, 4},
        {"put right", 52, PutRight, 4},
        {"counts on for good", 55, {}, 1},
        {"over", 57, {}, -1},
    };
    PeriodReading reading{.Errors = {.SeenAt = FirstDay, .IsBehind = true}};
    for (const auto& step : steps) {
        reading = ReadPeriod({FirstDay, FirstDay + days(7)}, reading.Errors, FirstDay + days(step.Day), step.Known);
        EXPECT_EQ(reading.Left, days(step.DaysLeft)) << step.Name;
    }
}

// As an offer whose time is asked for only when its popup opens.
TEST_F(TestWorlds, ATimerThatNobodyHasAskedKnowsWhatTheClockGotWrong) {
    clock.SetUtcOffset({});
    data->Load();
    DeviceTimeSystem time;
    DayRuleSystem dayRule;
    PeriodTimerSystem timers;
    dayRule.Initialise();
    const auto setClock = [&](DateTime now) {
        clock.SetDeviceTime(now);
        time.Execute(contexts.Game);
        dayRule.Execute();
        timers.Execute();
    };
    const DateTime start = FirstDay - days(20);
    const PeriodTimer timer{"Test", DeviceTime, [start] { return Period{start, start + days(28)}; }};
    for (const int day : {0, 1, 9, 1}) setClock(FirstDay + days(day));  // it was ahead once
    setClock(start);
    timer.Begin();
    for (int hour = 0; hour <= 72; ++hour) setClock(start + std::chrono::hours(hour));
    setClock(FirstDay + days(4));
    EXPECT_EQ(timer.TimeLeft(), days(25));
}

}  // namespace
