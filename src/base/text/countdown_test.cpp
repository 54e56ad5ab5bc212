/*
 * Runs tables of durations through Written, RemainingTime and GetReadableTimeSpan. A format in the
 * first table names just the fields that differ from the defaults, so a case shows the effect of
 * its own settings.
 */
#include "base/text/countdown.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using enum DigitDisplayType;

TEST(Countdown, WritesTheLargestUnitsThatAreWanted) {
    struct Case {
        std::chrono::seconds Left;
        CountdownFormat Format;
        const char* Text;
    };
    const Color grey = Color::FromHex(0x80808080);
    // 90061 s are 86400 + 3600 + 60 + 1, one of each unit. In the 2885m case 48 h go down as 2880
    // minutes and join the 5.
    const Case cases[] = {
        {0s, {}, "0d 0h 00m 00s"},
        {90061s, {}, "1d 1h 01m 01s"},
        {90061s, {.MaxTimeUnitsDisplayed = 2}, "1d 1h"},
        {0s, {.Days = {HideAlways}, .Hours = {HideAlways}}, "00m 00s"},
        // What is not written counts to the next smaller unit.
        {2 * 24h + 5min, {.Days = {HideAlways}, .Hours = {ShowIfAboveZero, " {0:0}h"}}, "2885m 00s"},
        {26h, {.Days = {HideAlways}, .MaxTimeUnitsDisplayed = 1}, "26h"},
        {3h,
         {.MaxTimeUnitsDisplayed = 2, .ColorZeroDigits = true, .ZeroDigitsColor = grey},
         "<color=#80808080>0d</color> 3h"},
        {65s, {.Days = {HideAlways}, .Hours = {HideAlways}, .Format = "Ends in {0}!"}, "Ends in 01m 05s!"},
    };
    for (const Case& c : cases) EXPECT_EQ(Written(c.Left, c.Format), c.Text);
}

TEST(Countdown, TellsHowLongAnEventRuns) {
    // Reaches each of the four patterns and, with a negative span, the clamp to 0s.
    const std::pair<TimeSpan, const char*> cases[] = {
        {49h, "2d : 1h"}, {90min, "1h : 30m"}, {61s, "1m : 1s"}, {59s, "59s"}, {0s, "0s"}, {-5s, "0s"},
    };
    for (const auto& [left, text] : cases) EXPECT_EQ(RemainingTime(left), text);
    const DateTime start{};
    // The smaller unit is written even when it is 0.
    EXPECT_EQ(GetReadableTimeSpan(start, start + 24h), "1d 0h");
    EXPECT_EQ(GetReadableTimeSpan(start, start - 10s), "0s");
}
