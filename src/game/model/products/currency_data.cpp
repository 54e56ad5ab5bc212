/*
 * Turns amounts of currency into text for the player. DisplayedAmount groups the digits of plain
 * whole numbers and leaves other kinds to FormatCurrencyAmount, which picks between a duration, a
 * shortened number and a plain decimal. Separators come from the player's language if a
 * LocalizationService is present; otherwise the point and the comma stay.
 */
#include "game/model/products/currency_data.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "base/core/the.h"
#include "base/text/text.h"
#include "ui/texts/localization.h"

namespace {

int DecimalsOf(const CurrencyType& type) {
    return type.Kind == CurrencyKind::WholeNumber ? 0 : std::clamp(type.Decimals, 0, 15);
}

// With the decimal separator of the player's language.
std::string DecimalText(double value, int decimals) {
    std::string text = fmt::format("{:.{}f}", value, decimals);
    if (decimals == 0 || !Maybe<LocalizationService>()) return text;
    return ReplaceFirst(text, ".", Localized("Number.DecimalSeparator"));
}

// Past the given units, suffixes are letter pairs: the first is "aa", the 26th "az", the 27th
// "ba".
std::string SuffixOf(int thousands, std::span<const std::string_view> units) {
    const int beyond = thousands - static_cast<int>(units.size());
    if (beyond < 0) return std::string(units[static_cast<std::size_t>(thousands)]);
    return {static_cast<char>('a' + beyond / 26), static_cast<char>('a' + beyond % 26)};
}

std::string TimeText(double amount, TimeCurrencyUnit unit) {
    constexpr double MillisecondsPer[] = {1, 1'000, 60'000, 3'600'000, 86'400'000};
    constexpr std::pair<double, char> Parts[] = {{86'400, 'd'}, {3'600, 'h'}, {60, 'm'}, {1, 's'}};
    // Rounding to whole milliseconds first keeps a tiny floating-point error from costing a
    // second. The rest below a second is cut, so 999 ms shows as "0".
    double seconds = std::floor(std::round(std::abs(amount) * MillisecondsPer[static_cast<int>(unit)]) / 1000);
    if (seconds == 0) return "0";
    std::string text;
    // Takes the largest part first and skips empty ones: 5,400 seconds become "1h 30m".
    for (const auto& [length, letter] : Parts) {
        const double count = std::floor(seconds / length);
        seconds -= count * length;
        if (count > 0) text += fmt::format("{}{:.0f}{}", text.empty() ? "" : " ", count, letter);
    }
    return amount < 0 ? "-" + text : text;
}

}  // namespace

double CurrencyType::Round(double amount) const {
    const double scale = std::pow(10.0, DecimalsOf(*this));
    // In the default rounding mode halves go to the even neighbour: 2.5 becomes 2 without
    // decimals.
    return std::nearbyint(amount * scale) / scale + 0.0;  // adding zero turns -0 into 0
}

std::string CurrencyType::FormatCurrencyAmount(double amount) const {
    if (Kind == CurrencyKind::TimeBased) return TimeText(amount, TimeUnit);
    // Exactly 999 is still written in full, and so are negative amounts.
    if (amount > 999 && UseLargeNumberFormat) return ToLargeNumberString(Round(amount));
    return DecimalText(Round(amount), DecimalsOf(*this));
}

std::string ToLargeNumberString(double value, std::span<const std::string_view> thousandUnits) {
    // Infinity has to leave here, since the loop below would never end for it.
    if (value == 0 || !std::isfinite(value)) return "0";
    int thousands = 0;
    double unit = 1;
    for (; std::abs(value) >= unit * 1000; unit *= 1000) ++thousands;

    // The number is cut to hundredths, and then rounded to the digits that its size leaves room for.
    const double hundredths = std::floor(std::abs(value) / (unit / 100));
    // Keeps about three digits: 1,234 has 123 hundredths of a thousand and shows 1.23, while
    // 12,345 has 1,234 and shows 12.3.
    const int decimals = hundredths < 1'000 ? 2 : hundredths < 10'000 ? 1 : 0;
    const double shown = std::round(hundredths / std::pow(10.0, 2 - decimals)) / std::pow(10.0, decimals);
    return (value < 0 ? "-" : "") + DecimalText(shown, decimals) + SuffixOf(thousands, thousandUnits);
}

// Works on the digits themselves, so the number may be too long for a numeric type. After its
// first nonzero digit the text must hold digits only, because its length decides the suffix.
std::string ToLargeNumberString(std::string_view wholeNumber, std::span<const std::string_view> thousandUnits,
                                int decimals) {
    const std::size_t first = wholeNumber.find_first_of("123456789");
    if (first == std::string_view::npos) return "0";
    const std::string_view digits = wholeNumber.substr(first);
    const std::size_t thousands = (digits.size() - 1) / 3;
    int shown = 0;
    // Reads only the one to three leading digits; the rest is cut, not rounded, so "12999" gives
    // 12.
    for (const char digit : digits.substr(0, digits.size() - 3 * thousands)) shown = shown * 10 + (digit - '0');
    return (wholeNumber.starts_with('-') ? "-" : "") + DecimalText(shown, decimals) +
           SuffixOf(static_cast<int>(thousands), thousandUnits);
}

std::string DisplayedAmount(const CurrencyData& currency, double amount) {
    const CurrencyType& type = currency.CurrencyType;
    if (type.Kind != CurrencyKind::WholeNumber || type.UseLargeNumberFormat) return type.FormatCurrencyAmount(amount);
    // Grouped with commas first, which are then swapped for the language's own separator.
    const std::string text = FormatValue(type.Round(amount), "#,0");
    return Maybe<LocalizationService>() ? ReplaceAll(text, ",", Localized("Number.GroupSeparator")) : text;
}
