/*
 * Writes durations as text in two ways that share the table of units. In the first, a
 * DurationFormat picks a pattern from the localized texts and Write fills in the amounts;
 * CountdownText builds on this and remembers how long the result stays right. In the second, a
 * CountdownFormat tells unit by unit what to show, and the text is put together piece by piece.
 * Both split a span from the largest unit down, passing on what remains.
 */
#include "ui/texts/durations.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "base/core/enums.h"
#include "base/core/the.h"
#include "base/text/text.h"
#include "ui/texts/localization.h"

using namespace std::chrono_literals;

namespace {

struct TimeUnit {
    std::string_view Name;
    TimeSpan Length;
};
// The order from large to small matters: the loops below carry the remainder to the next entry,
// and the last overload pairs the entries with its own list by index.
constexpr std::array<TimeUnit, 4> Units{{{"Days", 24h}, {"Hours", 1h}, {"Minutes", 1min}, {"Seconds", 1s}}};

struct WrittenDuration {
    std::string Text;
    // Also holds for an empty text or that of "Over", so a countdown looks again once its second
    // has passed.
    TimeSpan SmallestUnit = 1s;  // of those in the text
};

// Expects a span that is not negative, which Shown ensures for both callers.
WrittenDuration Write(TimeSpan span, DurationFormat format) {
    const std::string_view name = NameOf(format == DurationFormat::OfferButton ? DurationFormat::Short : format);
    const auto pattern = [name](std::string_view unit) -> const std::string* {
        const LocalizationService* service = Maybe<LocalizationService>();
        if (!service) return nullptr;
        fmt::memory_buffer key;  // on the stack, because clocks are written while the game rests
        fmt::format_to(std::back_inserter(key), "Duration.{}.{}", name, unit);
        return service->Texts().Find({key.data(), key.size()});
    };
    // Below one second a format may have a text of its own, which is taken as it stands, without
    // amounts.
    if (span < 1s) {
        if (const std::string* over = pattern("Over")) return {*over};
    }

    // The pattern of the largest unit that the span has, or else of the smallest that has one.
    const std::string* found = nullptr;
    std::size_t largest = 0;
    // Goes on past a pattern whose unit is longer than the span. With patterns for Days and Hours
    // alone, 7min ends at Hours and gets the amounts 0 and 7.
    for (std::size_t i = 0; i < Units.size() && (!found || span < Units[largest].Length); ++i) {
        if (const std::string* own = pattern(Units[i].Name)) {
            found = own;
            largest = i;
        }
    }
    if (!found) return {};

    std::array<std::int64_t, Units.size()> amounts{};
    std::size_t smallest = largest;
    for (std::size_t i = largest; i < Units.size(); ++i) {
        // The amounts are counted from the chosen unit: for 51h 4min 5s and a Days pattern, {0} is
        // 2, {1} is 3, {2} is 4 and {3} is 5.
        amounts[i - largest] = span / Units[i].Length;
        span %= Units[i].Length;
        // Looks for "{1" without the closing brace, so that a placeholder with a format, such as
        // {1:00}, is found too.
        if (found->find(fmt::format("{{{}", i - largest)) != found->npos) smallest = i;
    }
    return {FormatText(*found, {amounts[0], amounts[1], amounts[2], amounts[3]}), Units[smallest].Length};
}

// A negative span counts as zero. An offer button adds a second to what is left, so 64s reads as
// 65s, while zero stays zero.
TimeSpan Shown(TimeSpan span, DurationFormat format) {
    span = std::max(span, TimeSpan{});
    return format == DurationFormat::OfferButton && span > TimeSpan{} ? span + 1s : span;
}

}  // namespace

std::string DurationText(TimeSpan span, DurationFormat format) { return Write(Shown(span, format), format).Text; }

// At 24h 30min a text that ends in hours holds from 24h until 25h, and nothing is written between.
// At first both limits are zero, so no span lies between them and the first call writes. The
// format is not remembered, so one object must keep to one format.
std::optional<std::string> CountdownText::Changed(TimeSpan left, DurationFormat format) {
    left = Shown(left, format);
    const LocalizationService* service = Maybe<LocalizationService>();
    const bool isSameLanguage = !service || service->Language() == language;
    if (left >= from && left < until && isSameLanguage) return std::nullopt;
    // There is a service here, because without one the language counts as the same.
    if (!isSameLanguage) language = service->Language();
    WrittenDuration written = Write(left, format);
    from = left - left % written.SmallestUnit;
    until = from + written.SmallestUnit;
    return std::move(written.Text);
}

// An end before the start is written as zero.
std::string GetReadableTimeSpan(DateTime startDate, DateTime endDate) {
    return DurationText(endDate - startDate, DurationFormat::Plain);
}

// Minutes do not turn into hours: 3725 gives 62:05.
std::string StopwatchText(int seconds) { return fmt::format("{}:{:02}", seconds / 60, seconds % 60); }

int SecondsRoundedUp(TimeSpan span) { return static_cast<int>(std::chrono::ceil<std::chrono::seconds>(span).count()); }

std::string DurationText(TimeSpan span, const CountdownFormat& format) {
    const CountdownFormat::Unit* const units[] = {&format.Days, &format.Hours, &format.Minutes, &format.Seconds};
    const int most = format.MaxTimeUnitsDisplayed > 0 ? format.MaxTimeUnitsDisplayed : 4;
    std::string text;
    int written = 0;
    TimeSpan left = span;
    bool isZero = true;  // all larger units were 0
    for (std::size_t i = 0; i < Units.size() && written < most; ++i) {
        const auto& [name, length] = Units[i];
        // Whether the unit has an amount of its own, apart from what hidden larger units hand
        // down. For 48h 5min with hidden days, the hours have none, although 48 of them are left.
        const bool hasOwn = (i > 0 ? span % Units[i - 1].Length : span) >= length;
        const std::int64_t amount = left / length;
        // Stays false after the first amount above 0, so in 3h 0m the minutes keep their normal
        // color.
        isZero = isZero && amount == 0;
        const DigitDisplayType shown = units[i]->Shown;
        // Skipping leaves the remainder and the count as they are: the time goes to the next unit,
        // and the hidden one does not use up the maximum.
        if (shown == DigitDisplayType::HideAlways || (shown == DigitDisplayType::ShowIfAboveZero && !hasOwn)) continue;

        std::string pattern = units[i]->Format;
        if (pattern.empty()) pattern = (text.empty() ? "" : " ") + Localized(fmt::format("Duration.Unit.{}", name));
        const std::string unit = FormatText(pattern, {amount});
        const bool isColored = isZero && format.ColorZeroDigits;
        text += isColored ? fmt::format("<color={}>{}</color>", ToText(format.ZeroDigitsColor), unit) : unit;
        left %= length;
        ++written;
    }
    // A view's pattern may begin with a space to part it from the unit before, which the first
    // unit does not need. If there is nothing but spaces, the whole text goes.
    text.erase(0, text.find_first_not_of(' '));
    return format.Format.empty() ? text : FormatText(format.Format, {text});
}
