// The rule by which all time-limited events recur: the weekend hunt, those that take turns, and the seasons. It goes by
// UTC and saves nothing.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/core/clock.h"

// Written as a number of days, as "yearly" or as "once".
struct EventInterval {
    int Days = 0;
    bool IsYearly = false, IsOnce = false;
};
std::string ToText(const EventInterval& interval);
bool FromText(std::string_view text, EventInterval& interval);

// Occurrence n begins n intervals after Start, and plays the id n modulo their number.
struct EventScheduleRow {
    std::vector<std::string> Ids;
    DateTime Start;
    EventInterval Interval;
    int Days = 0;  // how long it lasts; the next occurrence cuts it short

    bool IsComplete() const {
        return !Ids.empty() && Days > 0 && (Interval.IsYearly || Interval.IsOnce || Interval.Days > 0);
    }
};

struct EventOccurrence {
    std::string_view Id;  // points into the row
    DateTime Start, End;  // the start belongs to it, the end does not

    bool Contains(DateTime time) const { return Start <= time && time < End; }
};

// Both take the same time for any date, and find nothing in an incomplete row.
std::optional<EventOccurrence> OccurrenceAt(const EventScheduleRow& row, DateTime time);
std::optional<EventOccurrence> NextOccurrence(const EventScheduleRow& row, std::string_view id, DateTime after);

template <class F>
void Fields(F& f, EventScheduleRow& r) {
    f("Ids", r.Ids);
    f("Start", r.Start);
    f("Every", r.Interval);
    f("Lasts", r.Days);
}
