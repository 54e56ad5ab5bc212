/*
 * Runs tables of samples through the formatting, parsing and naming functions and compares exact
 * results. Parsing is tested from two sides: accepted texts must give the expected value and,
 * where they are in the written form, come back unchanged from ToText, while refused texts must
 * leave the value alone.
 */
#include "base/text/text.h"

#include <gtest/gtest.h>

#include <limits>

using namespace std::chrono_literals;

namespace {

// Counts from midnight UTC, so a time of 13h gives one o'clock in the afternoon.
DateTime At(int year, int month, int day, TimeSpan time = {}) {
    return DateTime(std::chrono::sys_days(std::chrono::year(year) / month / day)) + time;
}

}  // namespace

TEST(Text, FillsPatterns) {
    const TimeSpan span = 49h + 3min + 4s;
    struct Case {
        const char* Pattern;
        TextValue Value;
        const char* Text;
    };
    // Each value is passed as argument 0, so {1} in the last row has no argument and stays. The
    // span of 49h is 2 days and 1 hour: hh shows 01, and negating the span adds no sign. Rounding
    // can carry into the whole part, as 9.9996 becomes 10.000, and -0.4 rounds to 0 without a
    // minus.
    const Case cases[] = {
        {"{0}/9", 3, "3/9"},
        {"{0:00}m", 7, "07m"},
        {"{0:00}", 123, "123"},
        {"{0:0}", 2.5f, "3"},
        {"{0:0}", -0.4f, "0"},
        {"{0:00.000}", 9.9996, "10.000"},
        {"{0:0.00}", 2.675, "2.68"},
        {"{0:0.0#}", 1.5f, "1.5"},
        {"{0:F2}", -0.005, "-0.01"},
        {"{0:F2}", 1e20, "100000000000000000000.00"},
        {"{0:D5}", -42, "-00042"},
        {"{0:n2}", 1234567.0f, "1,234,567.00"},
        {"{0:#,0}", 999, "999"},
        {"{0:%d}d {0:hh}h", span, "2d 01h"},
        {"{0:hh\\:mm\\:ss}", -span, "01:03:04"},
        {"{0:yyyy-MM-dd HH:mm:ss}", At(2027, 1, 2, 13h), "2027-01-02 13:00:00"},
        {"{0:dd-MM-yyyy}", At(999, 12, 31), "31-12-0999"},
        {"{{{0}}}", "a", "{a}"},
        {"{1} {x} {} {0", 1, "{1} {x} {} {0"},
    };
    for (const Case& c : cases) EXPECT_EQ(FormatText(c.Pattern, {c.Value}), c.Text) << c.Pattern;
}

TEST(Text, ReadsBackWhatItWrites) {
    // Pass false for `same` where the text is accepted but written differently: " +2.50 " reads as
    // 2.5, which is written without the spaces, plus sign and last zero.
    const auto check = []<class T>(std::string_view text, T expected, bool same = true) {
        T value{};
        EXPECT_TRUE(FromText(text, value)) << text;
        EXPECT_EQ(value, expected) << text;
        if (same) EXPECT_EQ(ToText(expected), text);
    };
    check("0.1", 0.1f);
    check("1e-45", std::numeric_limits<float>::denorm_min());
    check("1.7976931348623157e+308", std::numeric_limits<double>::max());
    check("-9223372036854775808", std::numeric_limits<std::int64_t>::min());
    check(" +2.50 ", 2.5, false);
    check("#FF804000", Color::FromHex(0xFF804000));
    check("#ff8040", Color::FromHex(0xFF8040FF), false);
    check("2027-01-02T03:04:05.0000001Z", At(2027, 1, 2, 3h + 4min + 5s + TimeSpan(1)));
    check("0001-01-01T00:00:00Z", At(1, 1, 1));
    // The offset is subtracted to reach UTC: 01:00 at +02:30 is 22:30 on the day before.
    check("2027-01-02T01:00:00.25+02:30", At(2027, 1, 1, 22h + 30min + 250ms), false);
    check("2027-01-02", At(2027, 1, 2), false);
    check("01:02:03", TimeSpan(1h + 2min + 3s));
    check("-10.00:00:00.5", TimeSpan(-240h - 500ms));
    check("1.5", TimeSpan(1500ms), false);

    // The starting numbers are not zero, so a parser that clears its output before failing is
    // caught.
    const auto refuse = []<class T>(std::string_view text, T value) {
        const T before = value;
        EXPECT_FALSE(FromText(text, value)) << text;
        EXPECT_EQ(value, before) << text;
    };
    for (const char* text : {"", "1,5", "0x10", "nan", "1e999", "1 2"}) refuse(text, 7.0);
    // The last text is one above the largest 64-bit integer.
    for (const char* text : {"", "1.5", "9223372036854775808"}) refuse(text, std::int64_t{7});
    for (const char* text : {"", "#12345", "#12345G", "123456"}) refuse(text, Color());
    for (const char* text : {"", "2027-13-01", "2027-02-30", "2027-01-02T25:00", "2027-01-02T00:00:00 soon"}) {
        refuse(text, At(2000, 1, 1));
    }
    // Hours stop at 23 once there are colons; a longer span needs the days part.
    for (const char* text : {"", "25:00:00", "1:2", "00:00:60", "1e300"}) refuse(text, TimeSpan(7));
}

TEST(Text, TurnsNamesIntoWhatTrackingCallsThem) {
    // A capital gets an underscore before it unless it comes first or follows an underscore or a
    // space, so a run of capitals is split letter by letter.
    const std::pair<const char*, const char*> cases[] = {{"MagnifyingGlass", "magnifying_glass"},
                                                         {"Halloween_Ticket", "halloween_ticket"},
                                                         {"Level Start", "level start"},
                                                         {"HUD2", "h_u_d2"}};
    for (const auto& [name, expected] : cases) EXPECT_EQ(UnderscoreCase(name), expected);
}
