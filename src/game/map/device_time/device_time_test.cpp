/*
 * Drives the time system with a clock set by hand and checks which ticks each update raises, and
 * with what Delta. The steps continue from one another, and each unit measures from its own last
 * tick, so one update can report different lengths for seconds, minutes, hours and days.
 */
#include "game/map/device_time/device_time.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/hub/app_paused_service.h"
#include "base/text/text.h"

namespace {

TEST(DeviceTime, TellsOfEachUnitOnce) {
    Clock clock;
    Provide<Clock> clockHere{clock};
    Contexts contexts;
    const Provided<AppPausedService> app;
    DeviceTimeSystem system;
    DateTime now;
    ASSERT_TRUE(FromText("2027-01-02T22:59:58Z", now));
    // Two seconds before a full hour and just over an hour before midnight, so that the steps
    // cross both.
    clock.SetDeviceTime(now);
    // Device time is local. Fixing the zone keeps the calendar limits independent of the machine
    // that runs the test.
    setenv("TZ", "UTC", 1);
    tzset();
    system.Initialise(contexts.Game);

    // The units that are told, with the tenths of a second that have passed since the last time.
    const auto told = [&] {
        std::string text;
        const auto add = [&](const char* name, const auto& tick) {
            // A tick raised by the latest update carries the present time. An older one is left
            // out of the text.
            if (tick.UpdateTime != DeviceTime()) return;
            text += fmt::format("{}{} ", name,
                                std::chrono::round<std::chrono::duration<int, std::deci>>(tick.Delta).count());
        };
        add("s", contexts.Game.Get<DeviceTimeSeconds>());
        add("m", contexts.Game.Get<DeviceTimeMinutes>());
        add("h", contexts.Game.Get<DeviceTimeHours>());
        add("d", contexts.Game.Get<DeviceTimeDay>());
        return text;
    };
    EXPECT_EQ(told(), "s0 m0 h0 d0 ");

    const struct {
        double Seconds;
        const char* Told;
        TimeSpan Shift{};
    } steps[] = {
        {0.4, ""},
        {0.7, "s11 "},
        {1.0, "s10 m21 h21 "},                     // over the full hour
        {5.0, "s50 "},                             // the game was away
        {3600.0, "s36000 m36050 h36050 d36071 "},  // and over midnight
        {1.0, "s36010 m36010 h36010 ", std::chrono::hours(1)},
        {1.0, "s0 m0 h0 ", -std::chrono::hours(1)},  // the ticks start again from the new time
        {0.5, ""},
        {0.6, "s11 "},
    };
    for (const auto& step : steps) {
        clock.Advance(step.Seconds);
        // The shift changes the testers' offset, not the clock. After the hour back, the last
        // second, minute and hour ticks lie in the future and restart with zero, while the day's
        // tick, from 00:00:05.1, is still past at 00:00:07.1 and stays silent.
        if (step.Shift != TimeSpan{}) AddToDeviceTime(step.Shift);
        system.Execute(contexts.Game);
        EXPECT_EQ(told(), step.Told) << ToText(DeviceTime());
    }
    EXPECT_EQ(ToText(DeviceDay()), "2027-01-03T00:00:00Z");
    EXPECT_EQ(TimeUntil(DeviceTimeUtc() + std::chrono::seconds(5)), std::chrono::seconds(5));
    EXPECT_EQ(TimeUntil(DeviceTimeUtc() - std::chrono::seconds(5)), TimeSpan{});
}

}  // namespace
