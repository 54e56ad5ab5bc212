/*
 * Works out what is left of a period when the device's clock may be wrong. Read derives the state
 * at a given time from the saved ClockErrors, TimeLeft only uses it, and Observe saves it, so
 * Observe has to be called regularly for time to be counted. PaidDays uses this for a paid time
 * that can be extended, run out, and go on again after the clock is set back.
 */
#include "game/map/device_time/period_timer.h"

#include <algorithm>

#include "game/map/device_time/day_rule.h"
#include "game/map/device_time/device_time.h"

template <class F>
void Fields(F& f, Period& p) {
    f("Start", p.Start);
    f("End", p.End);
}

template <class F>
void Fields(F& f, ClockErrors& e) {
    f("SeenAt", e.SeenAt);
    f("Passed", e.Passed);
    f("IsBehind", e.IsBehind);
    f("Correction", e.Correction);
    f("PeriodBefore", e.PeriodBefore);
}

void PeriodTimer::Begin(DateTime now, Period paidBefore) const {
    // Errors of the previous period must not affect the new one. New ones are saved only if the
    // clock is behind or an earlier paid period has to be remembered.
    errors.Delete();
    const bool isBehind = HasLaterDateBegun();
    if (isBehind || paidBefore.Start < paidBefore.End)
        errors.Set({.SeenAt = now, .IsBehind = isBehind, .PeriodBefore = paidBefore});
}

TimeSpan PeriodTimer::TimeLeft(Period period, DateTime now) const {
    const ClockErrors clock = Read(period, now);
    const DateTime start = period.Start + clock.Correction, end = period.End + clock.Correction;
    // Before the start, the dates cannot tell what is left, so the counted time is used: a period
    // of 30 days with 2 passed has 28 left.
    return now < start ? end - start - clock.Passed : end - now;
}

void PeriodTimer::Observe(Period period, DateTime now) const {
    const DateTime before = errors.Get().SeenAt;
    const ClockErrors clock = Read(period, now);
    // What passes within a minute is saved with the next one.
    if (clock.SeenAt < before || clock.SeenAt - before >= std::chrono::minutes(1)) errors.Set(clock);
}

// What is known at `now`. It differs from what is saved only while the clock is wrong.
ClockErrors PeriodTimer::Read(Period period, DateTime now) const {
    ClockErrors clock = errors.Get();
    const DateTime start = period.Start + clock.Correction;
    const TimeSpan step = errors.Exists() ? now - clock.SeenAt : TimeSpan{};
    if (now < start) {
        // Steps backwards, or longer than the whole period, are not counted as time passed.
        if (step >= TimeSpan{} && step <= period.End - period.Start) clock.Passed += step;
        if (Period& before = clock.PeriodBefore; before.Contains(now)) {
            // The clock is back inside the earlier paid period, so its remainder is added to what
            // is left: 3 days there turn 30 into 33. Clearing it grants this only once.
            clock.Passed -= before.End - now;
            before = {};
        }
    } else if (clock.IsBehind) {
        clock.IsBehind = HasLaterDateBegun();
        // A clock that is put right skips a date that had begun before, or reaches the latest of them.
        const bool isPutRight = !clock.IsBehind || HasSkippedBegunDate(step);
        const TimeSpan passed = isPutRight ? std::max(clock.Passed, clock.SeenAt - start) : now - start;
        // Shifts the period so that just the passed time is used up. With a start on day 10, last
        // seen on day 12 and put right to day 40, 2 days have passed and the correction is 28. If
        // the clock is not yet put right, the correction stays as it was.
        clock.Correction = now - period.Start - passed;
        clock.Passed = passed;
    } else {
        return clock;  // the dates hold
    }
    clock.SeenAt = now;
    return clock;
}

PaidDays::PaidDays(const std::string& key, Persistent<DateTime> endDate)
    : start(key + ".StartDate"), end(std::move(endDate)), ended(key + ".EndedDate"), timer(key + ".BeforeStart") {}

std::optional<TimeSpan> PaidDays::TimeLeft() const {
    if (!end.Exists()) return std::nullopt;
    return std::max(timer.TimeLeft(Dates(), DeviceTime()), TimeSpan{});
}

TimeSpan PaidDays::Gain(TimeSpan length) const {
    return std::max(length - TimeLeft().value_or(TimeSpan{}), TimeSpan{});
}

DateTime PaidDays::Begin(TimeSpan length) const {
    // This must be read before the timer and the start are overwritten. The new length is the
    // longer of the two: 30 days bought with 12 left give 30, with 40 left they give 40.
    const DateTime now = DeviceTime(), newEnd = now + TimeLeft().value_or(TimeSpan{}) + Gain(length);
    timer.Begin(now, {start.Get(), ended.Get()});
    start.Set(now);
    end.Set(newEnd);
    return newEnd;
}

bool PaidDays::EndOrGoOn() const {
    timer.Observe(Dates(), DeviceTime());
    const bool wasRunning = end.Exists(), isRunning = timer.TimeLeft(Dates(), DeviceTime()) > TimeSpan{};
    if (isRunning == wasRunning) return false;
    // The key that holds the end date tells the state: `end` while the days run, `ended`
    // afterwards. The date moves across only when the state changes.
    const Persistent<DateTime>&from = wasRunning ? end : ended, &to = wasRunning ? ended : end;
    to.Set(from.Get());
    from.Delete();
    return true;
}
