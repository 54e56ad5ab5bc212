// Formats remaining time for display.
#pragma once

#include <string>

#include "base/core/clock.h"
#include "base/math/math.h"

enum class DigitDisplayType { ShowAlways, HideAlways, ShowIfAboveZero };

// The format of a duration, such as 2d 5h or 04m 09s. The amount of a hidden unit is added to the next smaller one.
struct CountdownFormat {
    struct Unit {
        DigitDisplayType Shown = DigitDisplayType::ShowAlways;
        std::string Format;
    };
    Unit Days{.Format = "{0:0}d"}, Hours{.Format = " {0:0}h"}, Minutes{.Format = " {0:00}m"},
        Seconds{.Format = " {0:00}s"};
    int MaxTimeUnitsDisplayed = 0;  // 0 shows all four
    bool ColorZeroDigits = false;
    Color ZeroDigitsColor;
    std::string Format = {};  // an optional outer pattern; {0} is the formatted duration
};
std::string Written(TimeSpan span, const CountdownFormat& format);

// These two write the two largest units of a duration. If it is negative, they write 0s.
std::string RemainingTime(TimeSpan left);                               // 2d : 5h
std::string GetReadableTimeSpan(DateTime startDate, DateTime endDate);  // 2d 5h

std::string StopwatchText(int seconds);  // 4:05

// For a countdown, which shows 0 only when its time is over.
int SecondsRoundedUp(TimeSpan span);
