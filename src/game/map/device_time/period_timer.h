// The time that is left of a period that also passes while the game is closed: an offer, a season, a week without ads.
//
// A period ends at its end date. Before its start date the clock is wrong: it was set back, or it had been ahead when
// the period began. The length then counts from the first moment at which this was seen, so that no further start of
// the game gives the time back. Once the clock has been put right, the dates hold again.
#pragma once

#include "app/data/persistent.h"

class PeriodTimer {
public:
    // {0} in the key stands for the `id` of the other calls.
    explicit PeriodTimer(std::string key) : wrongSince(std::move(key)) {}

    void Begin(std::string_view id = {}) const;  // when another period begins
    // Zero or negative once the period is over. All three times are of the same clock.
    TimeSpan TimeLeft(DateTime start, DateTime end, DateTime now, std::string_view id = {}) const;

private:
    Persistent<DateTime> wrongSince;
};
