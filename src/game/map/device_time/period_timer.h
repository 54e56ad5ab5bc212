// The time that is left of a period that also passes while the game is closed: an offer, a season, a week without ads.
//
//     const PeriodTimer Timer{"Game.Trovara.Offer.BeforeStart"};
//     if (Timer.TimeLeft(OfferPeriod(), DeviceTime()) <= TimeSpan{}) EndOffer();
//
//     Timer.Observe(OfferPeriod(), DeviceTime());  // each second or minute, by a system of the offer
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

#include <optional>

#include "app/data/persistent.h"

struct Period {
    DateTime Start, End;

    bool Contains(DateTime time) const { return Start <= time && time < End; }
};

// What the clock got wrong since the period began.
struct ClockErrors {
    DateTime SeenAt;        // the latest reading while the clock was wrong
    TimeSpan Passed{};      // how much of the period had passed then
    bool IsBehind = false;  // the clock has been behind since the period began
    TimeSpan Correction{};  // the steps by which it was then put right, which move both dates
    Period PeriodBefore{};  // the paid period before this one, until its rest has been added
};

class PeriodTimer {
public:
    explicit PeriodTimer(std::string key) : errors(std::move(key)) {}

    // When another period begins. What is left of a paid period that had ended only because the clock was ahead is
    // added to the new one when the clock is put right.
    void Begin(DateTime now, Period paidBefore = {}) const;
    // Zero or negative once the period is over. Asking changes nothing. The dates and `now` are of the same clock.
    TimeSpan TimeLeft(Period period, DateTime now) const;
    // Saves what the clock gets wrong. Without it, a period would begin anew each time the clock is changed.
    void Observe(Period period, DateTime now) const;

private:
    ClockErrors Read(Period period, DateTime now) const;

    Persistent<ClockErrors> errors;
};

// Days that were paid for. Their saved end date exists only while they run.
class PaidDays {
public:
    PaidDays(const std::string& key, Persistent<DateTime> end);

    std::optional<TimeSpan> TimeLeft() const;  // nothing unless they run
    // How much later they end if `length` is paid for now. Paid days do not add up, but a late payment for a few days
    // does not cut more days that are running.
    TimeSpan Gain(TimeSpan length) const;
    DateTime Begin(TimeSpan length) const;  // returns their end
    bool EndOrGoOn() const;                 // by the clock, each second or minute; returns whether they did either

private:
    Period Dates() const { return {start.Get(), (end.Exists() ? end : ended).Get()}; }

    Persistent<DateTime> start, end, ended;  // older saves lack the start
    PeriodTimer timer;
};
