/*
 * Works out when the events of a schedule row run, by arithmetic instead of stepping through past
 * occurrences. LastBegun turns a time into an occurrence number, StartOf turns a number into a
 * start, and Occurrence adds the id and the end. The public functions must check IsComplete first,
 * because these helpers divide by the interval's days and by the number of ids.
 */
#include "game/model/events/event_schedule.h"

#include <algorithm>

#include "base/text/text.h"

using std::chrono::days;

namespace {

constexpr std::string_view Yearly = "yearly", Once = "once";
// Keeps the arithmetic of remote values within the range of DateTime.
constexpr int LongestDays = 36'500;

std::chrono::year_month_day DateOf(DateTime time) { return std::chrono::floor<days>(time); }

// In other years, a start on 29 February falls on 1 March.
DateTime StartOf(const EventScheduleRow& row, int n) {
    if (!row.Interval.IsYearly) return row.Start + days{row.Interval.Days} * n;
    const TimeSpan timeOfDay = row.Start - std::chrono::floor<days>(row.Start);
    return std::chrono::sys_days{DateOf(row.Start) + std::chrono::years{n}} + timeOfDay;
}

// The number of the last occurrence that has begun, or -1.
int LastBegun(const EventScheduleRow& row, DateTime time) {
    if (time < row.Start) return -1;
    if (row.Interval.IsOnce) return 0;
    if (!row.Interval.IsYearly) return static_cast<int>((time - row.Start) / days{row.Interval.Days});
    const int n = static_cast<int>((DateOf(time).year() - DateOf(row.Start).year()).count());
    // Before the anniversary the difference in years is one too many: with a start on 28 December
    // 2026, 6 January 2127 gives 101, whose start is still ahead, so the answer is 100.
    return StartOf(row, n) <= time ? n : n - 1;
}

EventOccurrence Occurrence(const EventScheduleRow& row, int n) {
    const DateTime start = StartOf(row, n), end = start + days{std::min(row.Days, LongestDays)};
    // With an interval of 4 days and a length of 9, an occurrence ends after 4 days, so two never
    // overlap.
    return {row.Ids[static_cast<std::size_t>(n) % row.Ids.size()], start,
            row.Interval.IsOnce ? end : std::min(end, StartOf(row, n + 1))};
}

}  // namespace

std::string ToText(const EventInterval& interval) {
    if (interval.IsOnce) return std::string(Once);
    return interval.IsYearly ? std::string(Yearly) : std::to_string(interval.Days);
}

bool FromText(std::string_view text, EventInterval& interval) {
    EventInterval read{.IsYearly = text == Yearly, .IsOnce = text == Once};
    const bool isNumber = !read.IsYearly && !read.IsOnce;
    if (isNumber && !(FromText(text, read.Days) && read.Days > 0 && read.Days <= LongestDays)) return false;
    // Written only after the checks, so a failed read leaves the caller's interval as it was.
    interval = read;
    return true;
}

std::optional<EventOccurrence> OccurrenceAt(const EventScheduleRow& row, DateTime time) {
    const int n = row.IsComplete() ? LastBegun(row, time) : -1;
    if (n < 0) return std::nullopt;
    const EventOccurrence last = Occurrence(row, n);
    return last.Contains(time) ? std::optional(last) : std::nullopt;
}

std::optional<EventOccurrence> NextOccurrence(const EventScheduleRow& row, std::string_view id, DateTime after) {
    if (!row.IsComplete()) return std::nullopt;
    const int first = LastBegun(row, after) + 1;
    // One round through the ids reaches each of them. A row that runs once has only occurrence 0:
    // one candidate before its start, none afterwards.
    const int candidates = row.Interval.IsOnce ? 1 - first : static_cast<int>(row.Ids.size());
    for (int n = first; n < first + candidates; ++n) {
        if (const EventOccurrence next = Occurrence(row, n); next.Id == id) return next;
    }
    return std::nullopt;
}
