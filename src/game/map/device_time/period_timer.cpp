#include "game/map/device_time/period_timer.h"

#include <algorithm>

#include "game/map/device_time/day_rule.h"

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

void PeriodTimer::Begin(Period paidBefore) const {
    errors.Delete();
    const bool isBehind = HasLaterDateBegun();
    if (isBehind || paidBefore.Start < paidBefore.End) errors.Set({.IsBehind = isBehind, .PeriodBefore = paidBefore});
}

TimeSpan PeriodTimer::TimeLeft(DateTime start, DateTime end, DateTime now) const {
    constexpr std::chrono::minutes SaveInterval{1};
    if (start <= now && !errors.Exists()) return end - now;

    ClockErrors clock = errors.GetOr({.SeenAt = now});
    // The dates are not moved before the clock has reached the later date, on which it may have been ahead instead.
    if (clock.IsBehind && !HasLaterDateBegun()) {
        const TimeSpan used = std::max(clock.SeenAt - start, TimeSpan{});
        clock.IsBehind = false;
        clock.Correction = now - start - used;
        clock.Passed += used;
        errors.Set(clock);
    }
    start += clock.Correction;
    end += clock.Correction;
    const bool isBeforeStart = now < start;
    if (!isBeforeStart && !clock.IsBehind) return end - now;

    const TimeSpan length = end - start, step = now - clock.SeenAt;
    const bool isTime = step >= TimeSpan{} && step <= length;
    if (isBeforeStart) {
        if (isTime) clock.Passed += step;
        if (Period& before = clock.PeriodBefore; before.Start <= now && now < before.End) {
            clock.Passed -= before.End - now;
            before = {};
        }
    }
    if (!isTime || step >= SaveInterval || !errors.Exists()) {
        clock.SeenAt = now;
        errors.Set(clock);
    }
    return isBeforeStart ? length - clock.Passed : end - now;
}

bool PeriodTimer::EndOrGoOn(const Persistent<DateTime>& start, const Persistent<DateTime>& end,
                            const Persistent<DateTime>& ended, DateTime now) const {
    const bool wasRunning = end.Exists();
    const Persistent<DateTime>& date = wasRunning ? end : ended;
    if (!date.Exists()) return false;
    const bool isRunning = TimeLeft(start.Get(), date.Get(), now) > TimeSpan{};
    if (isRunning == wasRunning) return false;
    (isRunning ? end : ended).Set(date.Get());
    date.Delete();
    return true;
}
