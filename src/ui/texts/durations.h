// Durations in the player's language. content/texts has the patterns of each format, in durations.txt:
//
//   DurationText(left, DurationFormat::Event)    "2d : 5h", in German "2 T 5 Std"
#pragma once

#include <optional>
#include <string>

#include "base/core/clock.h"
#include "base/math/math.h"

enum class DurationFormat {
    Plain,        // 2d 5h
    Short,        // 2d 05h
    OfferButton,  // the same, but a second ahead, so that it shows zero only when the offer is over
    OfferPopup,   // 2d 05h 04m 09s
    StarterPackButton,
    StarterPackPopup,
    Event,
    DuelWeekend,
    LeagueWeek,
    FreeDuel,
    TokenBooster,
};
std::string DurationText(TimeSpan span, DurationFormat format);

// The text of a countdown. It is written only when it changes, so a view can ask for it in every frame.
class CountdownText {
public:
    std::optional<std::string> Changed(TimeSpan left, DurationFormat format);

private:
    TimeSpan from{}, until{};  // the last text is right for these durations
    std::string language;      // and in this language
};

// 2d 5h
std::string GetReadableTimeSpan(DateTime startDate, DateTime endDate);

std::string StopwatchText(int seconds);  // 4:05

// For a countdown, which shows 0 only when its time is over.
int SecondsRoundedUp(TimeSpan span);

// A duration whose view chooses the units, such as 2d 5h or 04m 09s. The amount of a hidden unit is added to the next
// smaller one.
enum class DigitDisplayType { ShowAlways, HideAlways, ShowIfAboveZero };

struct CountdownFormat {
    struct Unit {
        DigitDisplayType Shown = DigitDisplayType::ShowAlways;
        std::string Format = {};  // such as " {0:00}m"; empty: as the language writes the unit
    };
    Unit Days, Hours, Minutes, Seconds;
    int MaxTimeUnitsDisplayed = 0;  // 0 shows all four
    bool ColorZeroDigits = false;
    Color ZeroDigitsColor;
    std::string Format = {};  // an optional outer pattern; {0} is the formatted duration
};
std::string DurationText(TimeSpan span, const CountdownFormat& format);
