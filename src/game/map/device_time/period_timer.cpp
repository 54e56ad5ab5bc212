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

// The clock was set back, or had been ahead when the period began. Only its steps tell how much time has passed.
static void CountSteps(ClockErrors& errors, DateTime now, TimeSpan length) {
    const TimeSpan step = now - errors.SeenAt;
    if (step >= TimeSpan{} && step <= length) errors.Passed += step;
    if (Period& before = errors.PeriodBefore; before.Contains(now)) {
        errors.Passed -= before.End - now;
        before = {};
    }
}

// The clock was behind when the period began. It has been put right when it skips a date that had begun before, or
// reaches the latest of them. The dates then move with it, so that the period continues where it was.
static void MoveDates(ClockErrors& errors, DateTime now, DateTime start, KnownDates known) {
    const TimeSpan used = std::max(errors.Passed, errors.SeenAt - start - errors.Correction);
    if (known.AnySkipped || !known.AnyLater) errors.Correction = now - start - used;
    errors.Passed = now - start - errors.Correction;
    errors.IsBehind = known.AnyLater;
}

PeriodReading ReadPeriod(Period period, ClockErrors errors, DateTime now, KnownDates known) {
    const TimeSpan length = period.End - period.Start;
    const bool isBeforeStart = now < period.Start + errors.Correction;
    if (!isBeforeStart && !errors.IsBehind) return {period.End + errors.Correction - now, errors};

    if (isBeforeStart) {
        CountSteps(errors, now, length);
    } else {
        MoveDates(errors, now, period.Start, known);
    }
    errors.SeenAt = now;
    return {length - errors.Passed, errors};
}

// In any order, for no timer depends on another.
static std::vector<const PeriodTimer*>& AllTimers() {
    static std::vector<const PeriodTimer*> timers;
    return timers;
}

PeriodTimer::PeriodTimer(std::string key, std::function<DateTime()> clock, std::function<Period()> dates)
    : errors(std::move(key)), clock(std::move(clock)), dates(std::move(dates)) {
    AllTimers().push_back(this);
}

PeriodTimer::~PeriodTimer() { std::erase(AllTimers(), this); }

void PeriodTimer::Begin(Period paidBefore) const {
    errors.Delete();
    const bool isBehind = HasLaterDateBegun();
    if (isBehind || paidBefore.Start < paidBefore.End)
        errors.Set({.SeenAt = clock(), .IsBehind = isBehind, .PeriodBefore = paidBefore});
}

PeriodReading PeriodTimer::Read() const {
    const ClockErrors saved = errors.Get();
    const DateTime now = clock();
    KnownDates known;
    if (saved.IsBehind) known = {HasLaterDateBegun(), HasSkippedBegunDate(now - saved.SeenAt)};
    return ReadPeriod(dates(), saved, now, known);
}

PeriodTimerSystem::PeriodTimerSystem()
    : Reactive(Added<DeviceTimeMinutes>(), [](GameEntity) {
          for (const PeriodTimer* timer : AllTimers()) {
              if (const Period period = timer->dates(); period.Start >= period.End) continue;
              const ClockErrors errors = timer->Read().Errors;
              if (errors != timer->errors.Get()) timer->errors.Set(errors);
          }
      }) {}

PaidDays::PaidDays(const std::string& key, Persistent<DateTime> endDate)
    : start(key + ".StartDate"),
      end(std::move(endDate)),
      ended(key + ".EndedDate"),
      timer(key + ".BeforeStart", DeviceTime,
            [this] { return Period{start.Get(), (end.Exists() ? end : ended).Get()}; }) {}

std::optional<TimeSpan> PaidDays::TimeLeft() const {
    return end.Exists() ? std::optional(std::max(timer.TimeLeft(), TimeSpan{})) : std::nullopt;
}

DateTime PaidDays::Begin(TimeSpan length) const {
    const DateTime now = DeviceTime(), newEnd = now + std::max(length, TimeLeft().value_or(TimeSpan{}));
    timer.Begin({start.Get(), ended.Get()});
    start.Set(now);
    end.Set(newEnd);
    return newEnd;
}

bool PaidDays::EndOrGoOn() const {
    const bool wasRunning = end.Exists(), isRunning = timer.TimeLeft() > TimeSpan{};
    if (isRunning == wasRunning) return false;
    const Persistent<DateTime>&from = wasRunning ? end : ended, &to = wasRunning ? ended : end;
    to.Set(from.Get());
    from.Delete();
    return true;
}
