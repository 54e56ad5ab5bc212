// The time that is left of a period that also passes while the game is closed: an offer, a season, a week without ads.
//
//     const PeriodTimer Timer{"Game.Trovara.Offer.BeforeStart", DeviceTime, [] { return Period{Start.Get(), End.Get()};
//     }};
//
// A period ends at its end date. Keep both dates after that: if the clock was ahead for a moment, the period goes on
// once the clock has been put right.
//
// Before the start date the clock is wrong: it was set back, or it had been ahead when the period began. The period
// then lasts for its whole length from there. A step back, or one of more than the length, is another change of the
// clock and does not count as time. From the start date on, the dates hold again.
//
// If the clock was behind when the period began, the period continues where it was once the clock has been put right.
//
// Asking for the time left changes nothing. PeriodTimerSystem saves what the clock gets wrong.
#pragma once

#include <functional>

#include "app/data/persistent.h"
#include "ecs/reactive.h"

struct Period {
    DateTime Start, End;

    bool Contains(DateTime time) const { return Start <= time && time < End; }
    friend bool operator==(const Period&, const Period&) = default;
};

// What the clock got wrong since the period began.
struct ClockErrors {
    DateTime SeenAt;        // the latest reading while the clock was wrong
    TimeSpan Passed{};      // how much time has passed while the clock was wrong
    bool IsBehind = false;  // the clock has been behind since the period began
    TimeSpan Correction{};  // the steps by which it was then put right, which move both dates
    Period PeriodBefore{};  // the paid period before this one, until its rest has been added

    friend bool operator==(const ClockErrors&, const ClockErrors&) = default;
};

// What the dates that have begun before tell of the clock (day_rule.h).
struct KnownDates {
    bool AnyLater = false;    // than today
    bool AnySkipped = false;  // since the latest reading
};

struct PeriodReading {
    TimeSpan Left{};
    ClockErrors Errors;  // including those that this reading has shown
};
PeriodReading ReadPeriod(Period period, ClockErrors errors, DateTime now, KnownDates known);

class PeriodTimer {
public:
    // `dates` returns an empty period if there is none. Its times are those of `clock`.
    PeriodTimer(std::string key, std::function<DateTime()> clock, std::function<Period()> dates);
    PeriodTimer(const PeriodTimer&) = delete;
    ~PeriodTimer();

    // When another period begins. What is left of a paid period that had ended only because the clock was ahead is
    // added to the new one when the clock is put right.
    void Begin(Period paidBefore = {}) const;
    TimeSpan TimeLeft() const { return Read().Left; }  // zero or negative once the period is over

private:
    friend struct PeriodTimerSystem;
    PeriodReading Read() const;

    Persistent<ClockErrors> errors;
    std::function<DateTime()> clock;
    std::function<Period()> dates;
};

// Days that were paid for. Their saved end date exists only while they run.
class PaidDays {
public:
    PaidDays(const std::string& key, Persistent<DateTime> end);

    std::optional<TimeSpan> TimeLeft() const;  // nothing unless they run
    // Returns their end. A late payment for a few days does not cut more days that are running.
    DateTime Begin(TimeSpan length) const;
    bool EndOrGoOn() const;  // by the clock; returns whether they did either

private:
    Persistent<DateTime> start, end, ended;  // older saves lack the start
    PeriodTimer timer;
};

// Looks at all timers each minute, and at once when the clock was changed.
struct PeriodTimerSystem : Reactive {
    PeriodTimerSystem();
};
