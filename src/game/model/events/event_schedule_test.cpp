/*
 * Checks schedule rows against a table of times, many of them at the edges of an occurrence. Each
 * case puts the same time to OccurrenceAt and NextOccurrence and compares the answers as short
 * texts, where an empty text means that nothing was found.
 */
#include "game/model/events/event_schedule.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "base/text/text.h"

namespace {

DateTime At(std::string_view text) {
    DateTime time;
    EXPECT_TRUE(FromText(text, time)) << text;
    return time;
}

// Cuts both times to their first 10 characters, the date, so the cases do not compare times of
// day.
std::string Described(const std::optional<EventOccurrence>& found) {
    if (!found) return "";
    return fmt::format("{} {} {}", found->Id, ToText(found->Start).substr(0, 10), ToText(found->End).substr(0, 10));
}

TEST(EventSchedule, FindsWhatRunsAndWhatComesNext) {
    const EventScheduleRow weekly{{"A"}, At("2027-01-01T00:00:00"), {.Days = 7}, 3};
    // Lasts longer than its interval, so each occurrence is cut to 4 days: B runs from 5 to 9
    // January, and A returns after 12 days.
    const EventScheduleRow inTurn{{"A", "B", "C"}, At("2027-01-01T00:00:00"), {.Days = 4}, 9};
    // Its 10 days cross into the next year, so early January belongs to the occurrence that began
    // the year before.
    const EventScheduleRow newYear{{"A"}, At("2026-12-28T00:00:00"), {.IsYearly = true}, 10};
    const EventScheduleRow leapDay{{"A"}, At("2028-02-29T00:00:00"), {.IsYearly = true}, 1};
    const EventScheduleRow once{{"A"}, At("2027-01-01T00:00:00"), {.IsOnce = true}, 3};
    const EventScheduleRow noInterval{{"A"}, At("2027-01-01T00:00:00"), {}, 3};
    struct Case {
        const EventScheduleRow& Row;
        const char *Time, *Running, *NextA;
    };
    // The weekly row runs at midnight on 8 January but not at midnight on the 11th: a start is
    // inside, an end is outside.
    const Case cases[] = {
        {weekly, "2026-12-25T12:00:00", "", "A 2027-01-01 2027-01-04"},
        {weekly, "2027-01-08T00:00:00", "A 2027-01-08 2027-01-11", "A 2027-01-15 2027-01-18"},
        {weekly, "2027-01-11T00:00:00", "", "A 2027-01-15 2027-01-18"},
        {inTurn, "2027-01-08T23:59:59", "B 2027-01-05 2027-01-09", "A 2027-01-13 2027-01-17"},
        {inTurn, "2027-01-13T00:00:00", "A 2027-01-13 2027-01-17", "A 2027-01-25 2027-01-29"},
        {newYear, "2127-01-06T12:00:00", "A 2126-12-28 2127-01-07", "A 2127-12-28 2128-01-07"},
        {leapDay, "2029-03-01T12:00:00", "A 2029-03-01 2029-03-02", "A 2030-03-01 2030-03-02"},
        {once, "2026-12-31T23:59:59", "", "A 2027-01-01 2027-01-04"},
        {once, "2027-01-03T23:59:59", "A 2027-01-01 2027-01-04", ""},
        {noInterval, "2027-01-02T00:00:00", "", ""},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Described(OccurrenceAt(c.Row, At(c.Time))), c.Running) << c.Time;
        EXPECT_EQ(Described(NextOccurrence(c.Row, "A", At(c.Time))), c.NextA) << c.Time;
    }
}

}  // namespace
