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
        const std::int64_t value = step.Own + carried;
        isZero = isZero && value == 0;
        const DigitDisplayType shown = step.Unit.Shown;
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
    text.erase(0, text.find_first_not_of(' '));
    return format.Format.empty() ? text : FormatText(format.Format, {text});
}

std::string RemainingTime(TimeSpan left) {
    const char* const units = left < 1min  ? "{0:%s}s"
                              : left < 1h  ? "{0:%m}m : {0:%s}s"
                              : left < 24h ? "{0:%h}h : {0:%m}m"
                                           : "{0:%d}d : {0:%h}h";
    return FormatText(units, {std::max(left, TimeSpan{})});
}

std::string StopwatchText(int seconds) { return fmt::format("{}:{:02}", seconds / 60, seconds % 60); }

int SecondsRoundedUp(TimeSpan span) { return static_cast<int>(std::chrono::ceil<std::chrono::seconds>(span).count()); }
