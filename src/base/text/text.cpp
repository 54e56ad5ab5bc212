/*
 * Converts values to text and back, and fills patterns such as "{0:0.00}". FormatText scans the
 * pattern and hands each placeholder's value and format to FormatValue, which picks the way by
 * type: numbers become plain decimal text that FormatNumber rounds by the NumberForm from
 * ReadForm, while dates and spans are split by PartsOf and written by FormatTime. The FromText
 * readers work on std::from_chars or on Scanner and assign their result last, so a failure leaves
 * the caller's value alone. Time counts in ticks of 100 ns.
 */
#include "base/text/text.h"

#include <fmt/core.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// The pointer pair gives the string its length, as to_chars writes no closing zero. A double may
// come out with an exponent, such as 1e+21, which is why number formats use Fixed instead.
template <class T>
std::string Shortest(T value) {
    char letters[32];
    return {letters, std::to_chars(letters, letters + sizeof letters, value).ptr};
}

template <class T>
bool ReadNumber(std::string_view text, T& value) {
    text = Trimmed(text);
    // from_chars takes a minus but no plus, so a single plus goes; the look at the next letter
    // keeps "+-5" a failure.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    T read{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    // The number must fill the whole text. One that is out of range ends here too.
    if (error != std::errc() || end != text.data() + text.size()) return false;
    if constexpr (std::is_floating_point_v<T>) {
        if (!std::isfinite(read)) return false;
    }
    value = read;
    return true;
}

constexpr std::int64_t TicksPerSecond = 10'000'000;

// Consumes tokens from the front of a text.
class Scanner {
public:
    explicit Scanner(std::string_view text) : text(text) {}

    bool Done() const { return text.empty(); }
    bool Take(char letter) {
        if (text.empty() || text[0] != letter) return false;
        text.remove_prefix(1);
        return true;
    }
    // Stops after most digits, so "20270102" read with 4 gives 2027 and leaves the rest. Digits
    // taken stay taken when there are fewer than least.
    bool Digits(std::size_t least, std::size_t most, std::int64_t& number) {
        std::size_t count = 0;
        number = 0;
        while (count < most && count < text.size() && text[count] >= '0' && text[count] <= '9') {
            number = number * 10 + (text[count++] - '0');
        }
        text.remove_prefix(count);
        return count >= least;
    }
    // Seconds with as many decimals as there are.
    bool Seconds(std::int64_t& ticks) {
        if (!Digits(2, 2, ticks) || ticks > 59) return false;
        ticks *= TicksPerSecond;
        if (!Take('.')) return true;
        std::int64_t digit = 0;
        // worth falls from 1,000,000 ticks to 1 at the seventh decimal and then to 0, so more
        // decimals are accepted but cut off. "04.25" gives 40,000,000 + 2,000,000 + 500,000.
        for (std::int64_t worth = TicksPerSecond / 10; Digits(1, 1, digit); worth /= 10) ticks += digit * worth;
        return true;
    }

private:
    std::string_view text;
};

// Expects ticks below one second. 2,500,000 becomes ".2500000" and then ".25"; 0 gives nothing,
// not even the point.
std::string Fraction(std::int64_t ticks) {
    if (ticks == 0) return {};
    std::string text = fmt::format(".{:07}", ticks);
    text.resize(text.find_last_not_of('0') + 1);
    return text;
}

// How many digits a number shows.
struct NumberForm {
    // Digits is the least count before the point, Decimals the least and MostDecimals the most
    // after it.
    std::size_t Digits = 1, Decimals = 0, MostDecimals = 0;
    bool Groups = false;
};

// The format must not be empty, since its first letter is read at once. "F1" means one decimal,
// "N1" the same with commas, "D3" at least three digits.
NumberForm ReadForm(std::string_view format) {
    NumberForm form;
    if (const char letter = format[0] | ' '; letter == 'f' || letter == 'n' || letter == 'd') {
        std::int64_t count = 0;
        const bool counted = FromText(format.substr(1), count) && count >= 0 && count < 100;
        if (letter == 'd') {
            form.Digits = counted ? count : 1;
        } else {
            form.Decimals = form.MostDecimals = counted ? count : 2;
            form.Groups = letter == 'n';
        }
        return form;
    }
    // Otherwise the format is a picture such as "#,##0.0#": one 0 before the point gives Digits 1,
    // the comma sets Groups, and the 0 and # after it give one decimal at least and two at most.
    // Other letters have no effect.
    const std::size_t point = std::min(format.find('.'), format.size());
    const std::string_view whole = format.substr(0, point), decimals = format.substr(point);
    form.Digits = std::count(whole.begin(), whole.end(), '0');
    form.Groups = whole.find(',') != whole.npos;
    form.Decimals = std::count(decimals.begin(), decimals.end(), '0');
    form.MostDecimals = form.Decimals + std::count(decimals.begin(), decimals.end(), '#');
    return form;
}

// Rounds the shortest decimal text, not the binary value: 2.675 gives 2.68, although it is stored as slightly less.
std::string FormatNumber(std::string text, const NumberForm& form) {
    const bool negative = text[0] == '-';
    if (negative) text.erase(0, 1);
    std::size_t point = std::min(text.find('.'), text.size());
    // digits holds the number without its point, and point says where that goes: "2.675" is "2675"
    // with point 1.
    std::string digits = text.substr(0, point) + (point < text.size() ? text.substr(point + 1) : "");

    if (digits.size() > point + form.MostDecimals) {
        const bool up = digits[point + form.MostDecimals] >= '5';
        digits.resize(point + form.MostDecimals);
        if (up) {
            // Carries through nines: 9.995 with two decimals is cut to "999", turns to "000", gets
            // a 1 in front and its point moves to 2, giving 10.00.
            std::size_t i = digits.size();
            while (i > 0 && digits[i - 1] == '9') digits[--i] = '0';
            if (i > 0) {
                ++digits[i - 1];
            } else {
                digits.insert(digits.begin(), '1');
                ++point;
            }
        }
    }
    // Checked after rounding, so -0.004 with two decimals is written 0.00 without a minus.
    const bool isZero = digits.find_first_not_of('0') == digits.npos;
    while (digits.size() > point + form.Decimals && digits.back() == '0') digits.pop_back();
    digits.resize(std::max(digits.size(), point + form.Decimals), '0');

    std::string whole = digits.substr(0, point);
    // The number's own leading zeros go, then Digits decides how many come back: 0.5 is ".5" with
    // "#.0" and "0.5" with "0.0".
    whole.erase(0, std::min(whole.find_first_not_of('0'), whole.size()));
    if (whole.size() < form.Digits) whole.insert(0, form.Digits - whole.size(), '0');
    if (form.Groups) {
        // Each comma goes left of the one before, so i stays right: 1234567 gets one at 4, then at
        // 1. Filled-in zeros are grouped too.
        for (std::size_t i = whole.size(); i > 3;) whole.insert(i -= 3, 1, ',');
    }
    const std::string decimals = digits.substr(point);
    return (negative && !isZero ? "-" : "") + whole + (decimals.empty() ? "" : ".") + decimals;
}

// The largest double has 309 digits before the point and the smallest needs 324 places after it,
// hence the long buffer.
template <class T>
std::string Fixed(T value) {
    char letters[512];
    return {letters, std::to_chars(letters, letters + sizeof letters, value, std::chars_format::fixed).ptr};
}

struct TimeParts {
    std::int64_t Years = 0, Months = 0, Days = 0, Hours = 0, Minutes = 0, Seconds = 0;
};

std::string FormatTime(const TimeParts& parts, std::string_view format) {
    std::string text;
    for (std::size_t i = 0; i < format.size();) {
        const char letter = format[i];
        // The length of the run is the least width: for 5 minutes "m" writes 5 and "mm" writes 05.
        const std::size_t length = std::min(format.find_first_not_of(letter, i), format.size()) - i;
        const auto add = [&](std::int64_t part) {
            text += fmt::format("{:0{}}", part, length);
            i += length;
        };
        switch (letter) {
            case 'y':
                add(parts.Years);
                break;
            case 'M':
                add(parts.Months);
                break;
            case 'd':
                add(parts.Days);
                break;
            case 'h':
            case 'H':
                add(parts.Hours);
                break;
            case 'm':
                add(parts.Minutes);
                break;
            case 's':
                add(parts.Seconds);
                break;
            case '%':
                ++i;
                break;  // "%d" is the one letter d
            // The letter after a backslash is copied as it is; a backslash at the end writes
            // nothing.
            case '\\':
                ++i;
                if (i < format.size()) text += format[i++];
                break;
            default:
                text += letter;
                ++i;
        }
    }
    return text;
}

// Splits the absolute value of a time span into its units.
TimeParts PartsOf(TimeSpan span) {
    // Divides before abs, as abs of the lowest tick count would overflow. Sign and fraction are
    // lost here, so -90.5 s has the parts 1 minute and 30 seconds.
    const std::int64_t seconds = std::abs(span.count() / TicksPerSecond);
    return {
        .Days = seconds / 86400, .Hours = seconds / 3600 % 24, .Minutes = seconds / 60 % 60, .Seconds = seconds % 60};
}

TimeParts PartsOf(DateTime time) {
    const auto day = std::chrono::floor<std::chrono::days>(time);
    const std::chrono::year_month_day date(day);
    TimeParts parts = PartsOf(time - day);
    parts.Years = static_cast<int>(date.year());
    parts.Months = static_cast<unsigned>(date.month());
    parts.Days = static_cast<unsigned>(date.day());
    return parts;
}

}  // namespace

std::string ToText(float value) { return Shortest(value); }
std::string ToText(double value) { return Shortest(value); }
std::string ToText(std::int64_t value) { return Shortest(value); }

bool FromText(std::string_view text, float& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, double& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, std::int64_t& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, int& value) { return ReadNumber(text, value); }

bool FromText(std::string_view text, bool& value) {
    text = Trimmed(text);
    const bool yes = EqualAnyCase(text, "true");
    if (!yes && !EqualAnyCase(text, "false")) return false;
    value = yes;
    return true;
}

std::string ToText(Color value) {
    const auto part = [](float channel) { return std::lround(std::clamp(channel, 0.0f, 1.0f) * 255); };
    return fmt::format("#{:02X}{:02X}{:02X}{:02X}", part(value.R), part(value.G), part(value.B), part(value.A));
}

bool FromText(std::string_view text, Color& value) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
    std::uint32_t number = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), number, 16);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    value = Color::FromHex(text.size() == 7 ? number << 8 | 0xFF : number);
    return true;
}

std::string ToText(DateTime value) {
    // PartsOf drops what is below a second, so that is taken here; floor keeps it from being
    // negative before 1970.
    const TimeSpan fraction = value - std::chrono::floor<std::chrono::seconds>(value);
    return FormatTime(PartsOf(value), "yyyy-MM-ddTHH:mm:ss") + Fraction(fraction.count()) + 'Z';
}

bool FromText(std::string_view text, DateTime& value) {
    Scanner scan(Trimmed(text));
    std::int64_t year = 0, month = 0, day = 0, hour = 0, minute = 0, ticks = 0;
    if (!scan.Digits(4, 4, year) || !scan.Take('-') || !scan.Digits(2, 2, month) || !scan.Take('-') ||
        !scan.Digits(2, 2, day)) {
        return false;
    }
    const std::chrono::year_month_day date{std::chrono::year(static_cast<int>(year)),
                                           std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    // ok knows month lengths and leap years: 2028-02-29 passes, 2027-02-29 does not.
    if (!date.ok()) return false;

    if (scan.Take('T') || scan.Take(' ')) {
        if (!scan.Digits(2, 2, hour) || !scan.Take(':') || !scan.Digits(2, 2, minute)) return false;
        if (scan.Take(':') && !scan.Seconds(ticks)) return false;
        if (hour > 23 || minute > 59) return false;
    }
    std::int64_t minutesEast = 0;
    if (!scan.Take('Z') && !scan.Done()) {
        const bool east = scan.Take('+');
        std::int64_t hours = 0, minutes = 0;
        // The result of Take(':') is dropped by the comma operator, so the colon may be there or
        // not.
        if ((!east && !scan.Take('-')) || !scan.Digits(2, 2, hours) || (scan.Take(':'), !scan.Digits(2, 2, minutes))) {
            return false;
        }
        minutesEast = (hours * 60 + minutes) * (east ? 1 : -1);
    }
    if (!scan.Done()) return false;
    // Local time minus offset gives UTC: 01:00+02:00 is 60 - 120 = -60 minutes, 23:00 of the day
    // before.
    value = DateTime(std::chrono::sys_days(date)) +
            TimeSpan(((hour * 60 + minute - minutesEast) * 60) * TicksPerSecond + ticks);
    return true;
}

std::string ToText(TimeSpan value) {
    const bool negative = value.count() < 0;
    // Unsigned, because negating the most negative value would overflow.
    const std::uint64_t ticks = negative ? 0 - static_cast<std::uint64_t>(value.count()) : value.count();
    const std::uint64_t seconds = ticks / TicksPerSecond, days = seconds / 86400;
    return fmt::format("{}{}{:02}:{:02}:{:02}{}", negative ? "-" : "", days ? fmt::format("{}.", days) : "",
                       seconds / 3600 % 24, seconds / 60 % 60, seconds % 60,
                       Fraction(static_cast<std::int64_t>(ticks % TicksPerSecond)));
}

bool FromText(std::string_view text, TimeSpan& value) {
    text = Trimmed(text);
    // Tried first, so "90" is 90 seconds; "1:30" stops at the colon, fails and is read below as 1
    // hour 30 minutes.
    if (double seconds = 0; FromText(text, seconds)) {
        const double ticks = std::round(seconds * TicksPerSecond);
        if (std::abs(ticks) > 9.2e18) return false;
        value = TimeSpan(static_cast<std::int64_t>(ticks));
        return true;
    }
    Scanner scan(text);
    const bool negative = scan.Take('-');
    std::int64_t days = 0, hours = 0, minutes = 0, ticks = 0;
    if (!scan.Digits(1, 8, hours)) return false;
    if (scan.Take('.')) {
        days = hours;
        // The bound keeps the sum below within 64 bits: 10,000,000 days are 8.64e18 ticks.
        if (days > 10'000'000 || !scan.Digits(2, 2, hours)) return false;
    }
    if (hours > 23 || !scan.Take(':') || !scan.Digits(2, 2, minutes) || minutes > 59) return false;
    if (scan.Take(':') && !scan.Seconds(ticks)) return false;
    if (!scan.Done()) return false;
    ticks += ((days * 24 + hours) * 60 + minutes) * 60 * TicksPerSecond;
    value = TimeSpan(negative ? -ticks : ticks);
    return true;
}

// Strings ignore the format, and an empty format means ToText. Infinity and NaN have no digits to
// round, so they go to ToText as well.
std::string FormatValue(const TextValue& value, std::string_view format) {
    return std::visit(
        [&]<class T>(const T& content) -> std::string {
            if constexpr (std::is_same_v<T, std::string_view>) {
                return std::string(content);
            } else if constexpr (std::is_same_v<T, TimeSpan> || std::is_same_v<T, DateTime>) {
                return format.empty() ? ToText(content) : FormatTime(PartsOf(content), format);
            } else if constexpr (std::is_same_v<T, std::int64_t>) {
                return format.empty() ? ToText(content) : FormatNumber(ToText(content), ReadForm(format));
            } else {
                return format.empty() || !std::isfinite(content) ? ToText(content)
                                                                 : FormatNumber(Fixed(content), ReadForm(format));
            }
        },
        value);
}

std::string FormatText(std::string_view pattern, std::initializer_list<TextValue> values) {
    std::string text;
    while (true) {
        const std::size_t brace = pattern.find_first_of("{}");
        text += pattern.substr(0, brace);
        if (brace == pattern.npos) return text;
        pattern.remove_prefix(brace);

        const std::size_t end = pattern.find('}');
        if (pattern.size() > 1 && pattern[1] == pattern[0]) {  // {{ and }} stand for one
            text += pattern[0];
            pattern.remove_prefix(2);
        } else if (pattern[0] == '}' || end == pattern.npos) {
            // A lone } or a { that is never closed is copied as text.
            text += pattern[0];
            pattern.remove_prefix(1);
        } else {
            const std::string_view place = pattern.substr(1, end - 1);
            const std::size_t colon = std::min(place.find(':'), place.size());
            // Stays -1 if the place holds no number, so names and numbers beyond the values are
            // written as they stand, braces included.
            std::int64_t number = -1;
            FromText(place.substr(0, colon), number);
            if (number >= 0 && number < std::ssize(values)) {
                // The value goes straight to the result, which is not scanned again, so braces
                // inside it stay text.
                text += FormatValue(values.begin()[number], place.substr(std::min(colon + 1, place.size())));
            } else {
                text += pattern.substr(0, end + 1);
            }
            pattern.remove_prefix(end + 1);
        }
    }
}

// "MaxSpeed" gives max_speed and "Top Score" gives "top score". Underscores already there are
// dropped, and a run of capitals is split letter by letter: "HP" becomes h_p.
std::string UnderscoreCase(std::string_view name) {
    std::string text;
    bool afterBlank = true;  // the start counts as a blank
    for (const char letter : name) {
        if (letter == '_') continue;
        const bool upper = letter >= 'A' && letter <= 'Z';
        if (upper && !afterBlank) text += '_';
        text += upper ? static_cast<char>(letter + ('a' - 'A')) : letter;
        afterBlank = letter == ' ';
    }
    return text;
}

std::string LowerCase(std::string_view text) {
    std::string lower(text);
    // tolower is defined for the values of unsigned char and EOF, hence the parameter type: a
    // signed char above 127 would be negative.
    std::ranges::transform(lower, lower.begin(), [](unsigned char c) { return std::tolower(c); });
    return lower;
}

std::string ReplaceFirst(std::string_view text, std::string_view search, std::string_view replacement) {
    std::string replaced(text);
    if (const std::size_t place = text.find(search); place != text.npos) {
        replaced.replace(place, search.size(), replacement);
    }
    return replaced;
}

std::string ReplaceAll(std::string text, std::string_view search, std::string_view replacement) {
    // Goes on behind the replacement, so one that contains the search text is not replaced again.
    for (auto at = text.find(search); at != text.npos; at = text.find(search, at + replacement.size())) {
        text.replace(at, search.size(), replacement);
    }
    return text;
}

// The result points into the same letters, so it is valid only as long as they are.
std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view Blank = " \t\r\n";
    const std::size_t first = text.find_first_not_of(Blank);
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(Blank) - first + 1);
}

std::vector<std::string_view> Split(std::string_view text, char at) {
    std::vector<std::string_view> parts;
    // With <= an empty text, or one that ends in the separator, gets a last empty part: "5," split
    // at the comma gives "5" and "".
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find(at, start), text.size());
        parts.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

bool EqualAnyCase(std::string_view a, std::string_view b) {
    const auto lower = [](char letter) { return letter >= 'A' && letter <= 'Z' ? letter + ('a' - 'A') : letter; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

void AddLetter(std::string& text, char32_t letter) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    // Takes the six bits at shift and marks them as a following byte: U+00E9 splits into 3 and
    // 0x29, giving C3 A9.
    const auto addTail = [&](int shift) { add(0x80 | (letter >> shift & 0x3F)); };
    if (letter < 0x80) {
        add(letter);
    } else if (letter < 0x800) {
        add(0xC0 | letter >> 6);
        addTail(0);
    } else if (letter < 0x10000) {
        add(0xE0 | letter >> 12);
        addTail(6);
        addTail(0);
    } else {
        add(0xF0 | letter >> 18);
        addTail(12);
        addTail(6);
        addTail(0);
    }
}
