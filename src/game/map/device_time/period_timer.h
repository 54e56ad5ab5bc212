// The time that is left of a period that also passes while the game is closed: an offer, a season, a week without ads.
//
// A period ends at its end date. Keep both dates after that: if the clock was ahead for a moment, the period goes on
// once the clock has been put right.
//
// Before the start date the clock is wrong: it was set back, or it had been ahead when the period began. The period
// then lasts for its whole length from there. A step back, or one of more than the length, is another change of the
// clock and does not count as time. From the start date on, the dates hold again.
//
// If the clock was behind when the period began, the period continues where it was once the clock has been put right.
#pragma once

#include "app/data/persistent.h"

struct Period {
    DateTime Start, End;
};

// What the clock got wrong since the period began.
struct ClockErrors {
    DateTime SeenAt;        // the latest reading while the clock was wrong
    TimeSpan Passed{};      // how much time has passed while the clock was wrong
    bool IsBehind = false;  // the clock has been behind since the period began
    TimeSpan Correction{};  // the step by which it was then put right, which moves both dates
    Period PeriodBefore{};  // the paid period before this one, until its rest has been added
};

class PeriodTimer {
public:
    explicit PeriodTimer(std::string key) : errors(std::move(key)) {}
    explicit PeriodTimer(Persistent<ClockErrors> errors) : errors(std::move(errors)) {}
    // The timer of one offer or season, whose id replaces {0} in the key.
    PeriodTimer operator[](std::string_view id) const { return PeriodTimer(errors[id]); }

    // When another period begins. What is left of a paid period that had ended only because the clock was ahead is
    // added to the new one when the clock is put right.
    void Begin(Period paidBefore = {}) const;
    // Zero or negative once the period is over. All three times are of the same clock.
    TimeSpan TimeLeft(DateTime start, DateTime end, DateTime now) const;

    // For a period whose saved end date exists only while it runs. Moves the date to `ended` when the period is over,
    // and back when it goes on. Returns whether it did either.
    bool EndOrGoOn(const Persistent<DateTime>& start, const Persistent<DateTime>& end,
                   const Persistent<DateTime>& ended, DateTime now) const;

private:
    Persistent<ClockErrors> errors;
};
