/*
 * Turns numbers, booleans, colors, dates and spans into text and reads them back, without the
 * locale. Numbers go through Shortest and ReadNumber, which wrap std::to_chars and
 * std::from_chars; dates and spans are read by Scanner, which eats its text from the front, and
 * are written with Fraction for the part below a second. Time counts in ticks of 100 ns. Each
 * reader parses into locals and assigns its result last, so a failure leaves the caller's value
 * alone.
 */
#include "base/text.h"

#include <fmt/core.h>

#include <charconv>
#include <cmath>

namespace {

// to_chars writes no closing zero, so the string is built from two pointers. 32 characters hold
// the longest double, 24, and the longest 64-bit integer, 20.
template <class T>
std::string Shortest(T value) {
    char letters[32];
    return {letters, std::to_chars(letters, letters + sizeof letters, value).ptr};
}

template <class T>
bool ReadNumber(std::string_view text, T& value) {
    text = Trimmed(text);
    // from_chars refuses a leading plus, so one is dropped here; "+-5" keeps its plus and fails.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    T read{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    // Leftover letters count as failure, so "5x" is not 5 and "1:30" is left to the span reader.
    if (error != std::errc() || end != text.data() + text.size()) return false;
    if constexpr (std::is_floating_point_v<T>) {
        // from_chars also reads "inf" and "nan", which are refused.
        if (!std::isfinite(read)) return false;
    }
    value = read;
    return true;
}

constexpr std::int64_t TicksPerSecond = 10'000'000;

// Takes what it understands from the front of a text.
class Scanner {
public:
    explicit Scanner(std::string_view text) : text(text) {}

    bool Done() const { return text.empty(); }
    bool Take(char letter) {
        if (text.empty() || text[0] != letter) return false;
        text.remove_prefix(1);
        return true;
    }
    // Takes up to most digits and succeeds with at least least. They are gone from the text even
    // on failure, so a caller must give up rather than try another reading.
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
        // The first decimal is worth 1,000,000 ticks, so "04.5" gives 45,000,000. After the
        // seventh, worth is 0, and further digits are taken without effect.
        for (std::int64_t worth = TicksPerSecond / 10; Digits(1, 1, digit); worth /= 10) ticks += digit * worth;
        return true;
    }

private:
    std::string_view text;
};

// Pads to seven digits before it cuts zeros: 500 ticks become ".0000500", then ".00005".
std::string Fraction(std::int64_t ticks) {
    if (ticks == 0) return {};
    std::string text = fmt::format(".{:07}", ticks);
    text.resize(text.find_last_not_of('0') + 1);
    return text;
}

}  // namespace

std::string ToText(float value) { return Shortest(value); }
std::string ToText(double value) { return Shortest(value); }
std::string ToText(std::int64_t value) { return Shortest(value); }

bool FromText(std::string_view text, float& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, double& value) { return ReadNumber(text, value); }
bool FromText(std::string_view text, std::int64_t& value) { return ReadNumber(text, value); }

bool FromText(std::string_view text, bool& value) {
    text = Trimmed(text);
    const bool yes = EqualAnyCase(text, "true");
    if (!yes && !EqualAnyCase(text, "false")) return false;
    value = yes;
    return true;
}

std::string ToText(Color value) {
    // Clamps first, so that a channel outside 0 to 1 still fills exactly two hex digits.
    const auto part = [](float channel) { return std::lround(std::clamp(channel, 0.0f, 1.0f) * 255); };
    return fmt::format("#{:02X}{:02X}{:02X}{:02X}", part(value.R), part(value.G), part(value.B), part(value.A));
}

bool FromText(std::string_view text, Color& value) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
    std::uint32_t number = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), number, 16);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    // Six digits carry no alpha: they move up a byte and get FF, so #80FF00 reads as 80FF00FF.
    value = Color::FromHex(text.size() == 7 ? number << 8 | 0xFF : number);
    return true;
}

std::string ToText(DateTime value) {
    // floor goes to the earlier midnight even before 1970, so the ticks within the day are never
    // negative.
    const auto day = std::chrono::floor<std::chrono::days>(value);
    const std::chrono::year_month_day date(day);
    const std::int64_t ticks = (value - day).count(), seconds = ticks / TicksPerSecond;
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}{}Z", static_cast<int>(date.year()),
                       static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()), seconds / 3600,
                       seconds / 60 % 60, seconds % 60, Fraction(ticks % TicksPerSecond));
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
    // Refuses days that don't exist, such as 2027-02-30.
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
        // The comma operator makes the colon optional: +0200 and +02:00 both pass.
        if ((!east && !scan.Take('-')) || !scan.Digits(2, 2, hours) || (scan.Take(':'), !scan.Digits(2, 2, minutes))) {
            return false;
        }
        minutesEast = (hours * 60 + minutes) * (east ? 1 : -1);
    }
    if (!scan.Done()) return false;
    // East of UTC is ahead, so the offset is subtracted: 12:00+02:00 is 720 - 120 = 600 minutes,
    // 10:00 UTC. A negative result falls on the day before.
    value = DateTime(std::chrono::sys_days(date)) +
            TimeSpan(((hour * 60 + minute - minutesEast) * 60) * TicksPerSecond + ticks);
    return true;
}

std::string ToText(TimeSpan value) {
    const bool negative = value.count() < 0;
    // Unsigned, for the most negative span has no positive twin.
    const std::uint64_t ticks = negative ? 0 - static_cast<std::uint64_t>(value.count()) : value.count();
    const std::uint64_t seconds = ticks / TicksPerSecond, days = seconds / 86400;
    return fmt::format("{}{}{:02}:{:02}:{:02}{}", negative ? "-" : "", days ? fmt::format("{}.", days) : "",
                       seconds / 3600 % 24, seconds / 60 % 60, seconds % 60,
                       Fraction(static_cast<std::int64_t>(ticks % TicksPerSecond)));
}

bool FromText(std::string_view text, TimeSpan& value) {
    text = Trimmed(text);
    // Plain seconds come first; a text with a colon fails there and goes on to the clock form.
    if (double seconds = 0; FromText(text, seconds)) {
        const double ticks = std::round(seconds * TicksPerSecond);
        // Just below the 64-bit limit of about 9.22e18, so the cast can't overflow.
        if (std::abs(ticks) > 9.2e18) return false;
        value = TimeSpan(static_cast<std::int64_t>(ticks));
        return true;
    }
    Scanner scan(text);
    const bool negative = scan.Take('-');
    std::int64_t days = 0, hours = 0, minutes = 0, ticks = 0;
    // This number is days if a point follows, otherwise hours.
    if (!scan.Digits(1, 8, hours)) return false;
    if (scan.Take('.')) {
        days = hours;
        if (days > 10'000'000 || !scan.Digits(2, 2, hours)) return false;
    }
    if (hours > 23 || !scan.Take(':') || !scan.Digits(2, 2, minutes) || minutes > 59) return false;
    if (scan.Take(':') && !scan.Seconds(ticks)) return false;
    if (!scan.Done()) return false;
    ticks += ((days * 24 + hours) * 60 + minutes) * 60 * TicksPerSecond;
    value = TimeSpan(negative ? -ticks : ticks);
    return true;
}

std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view Blank = " \t\r\n";
    const std::size_t first = text.find_first_not_of(Blank);
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(Blank) - first + 1);
}

bool EqualAnyCase(std::string_view a, std::string_view b) {
    const auto lower = [](char letter) { return letter >= 'A' && letter <= 'Z' ? letter + ('a' - 'A') : letter; };
    // equal with both ends compares lengths too, so "tru" does not match "true".
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

void AddLetter(std::string& text, char32_t letter) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    // Six bits go into each following byte: U+20AC becomes E2 82 AC.
    const auto addTail = [&](int shift) { add(0x80 | (letter >> shift & 0x3F)); };
    if (letter < 0x80) {
        add(letter);
    } else if (letter < 0x800) {
        add(0xC0 | letter >> 6), addTail(0);
    } else if (letter < 0x10000) {
        add(0xE0 | letter >> 12), addTail(6), addTail(0);
    } else {
        add(0xF0 | letter >> 18), addTail(12), addTail(6), addTail(0);
    }
}
