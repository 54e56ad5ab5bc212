// How long something still lasts, as people read it.
#pragma once

#include <string>

#include "base/core/clock.h"
#include "base/math/math.h"

enum class DigitDisplayType { ShowAlways, HideAlways, ShowIfAboveZero };

// How a span is written, 2d 5h or 04m 09s. What a hidden unit holds counts to the next smaller one.
struct CountdownFormat {
    struct Unit {
        DigitDisplayType Shown = DigitDisplayType::ShowAlways;
        std::string Format;
    };
    Unit Days{.Format = "{0:0}d"}, Hours{.Format = " {0:0}h"}, Minutes{.Format = " {0:00}m"},
        Seconds{.Format = " {0:00}s"};
    int MaxTimeUnitsDisplayed = 0;  // none: all four
    bool ColorZeroDigits = false;
    Color ZeroDigitsColor;
    std::string Format = {};  // round it all, as {0}; empty: nothing
};
std::string Written(TimeSpan span, const CountdownFormat& format);

// Until then, in its two largest units.
std::string RemainingTime(TimeSpan left);
