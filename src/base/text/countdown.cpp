/*
 * Writes durations for display in two ways. Written goes from days to seconds by a caller's format
 * and hands the amount of each skipped unit down to the next; LargestUnits picks one of four fixed
 * patterns by size and serves RemainingTime and GetReadableTimeSpan. Both build their text with
 * FormatText.
 */
#include "base/text/countdown.h"

#include <fmt/format.h>

#include "base/text/text.h"

using namespace std::chrono_literals;

std::string Written(TimeSpan span, const CountdownFormat& format) {
    struct Step {
        const CountdownFormat::Unit& Unit;
        std::int64_t Own;
        int ToNext;
    };
    const std::int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(span).count();
    const Step steps[] = {{format.Days, seconds / 86400, 24},
                          {format.Hours, seconds / 3600 % 24, 60},
                          {format.Minutes, seconds / 60 % 60, 60},
                          {format.Seconds, seconds % 60, 0}};
    const int most = format.MaxTimeUnitsDisplayed > 0 ? format.MaxTimeUnitsDisplayed : 4;
    std::string text;
    int written = 0;
    std::int64_t carried = 0;
    bool isZero = true;  // all larger units were 0
    for (const Step& step : steps) {
        // With days hidden, 26 h arrive here as Own 2 plus 24 carried.
        const std::int64_t value = step.Own + carried;
        // Looks at the carried amount too, and stays false after the first amount, so a later zero
        // is not colored.
        isZero = isZero && value == 0;
        const DigitDisplayType shown = step.Unit.Shown;
        // ShowIfAboveZero looks at Own alone, so 48 carried hours with Own 0 move on as 2880
        // minutes.
        const bool isWanted =
            shown == DigitDisplayType::ShowAlways || (shown == DigitDisplayType::ShowIfAboveZero && step.Own > 0);
        if (!isWanted || written == most) {
            carried = value * step.ToNext;
            continue;
        }
        const std::string unit = FormatText(step.Unit.Format, {value});
        const bool isColored = isZero && format.ColorZeroDigits;
        text += isColored ? fmt::format("<color={}>{}</color>", ToText(format.ZeroDigitsColor), unit) : unit;
        carried = 0;
        ++written;
    }
    // The default formats start with a space as separator, which is too much when the units before
    // are hidden.
    text.erase(0, text.find_first_not_of(' '));
    return format.Format.empty() ? text : FormatText(format.Format, {text});
}

// The two largest units of a duration, with no leading zeros.
static std::string LargestUnits(TimeSpan span, const char* separator) {
    span = std::max(span, TimeSpan{});
    if (span < 1min) return FormatText("{0:%s}s", {span});
    // Smaller units are cut off, not rounded: 49 h 59 min give 2d and 1h.
    const char* const units = span < 1h ? "{0:%m}m{1}{0:%s}s" : span < 24h ? "{0:%h}h{1}{0:%m}m" : "{0:%d}d{1}{0:%h}h";
    return FormatText(units, {span, separator});
}

std::string RemainingTime(TimeSpan left) { return LargestUnits(left, " : "); }

std::string GetReadableTimeSpan(DateTime startDate, DateTime endDate) { return LargestUnits(endDate - startDate, " "); }

std::string StopwatchText(int seconds) { return fmt::format("{}:{:02}", seconds / 60, seconds % 60); }

// 0.1 s gives 1, and -0.5 s gives 0.
int SecondsRoundedUp(TimeSpan span) { return static_cast<int>(std::chrono::ceil<std::chrono::seconds>(span).count()); }
