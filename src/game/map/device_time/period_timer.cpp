#include "game/map/device_time/period_timer.h"

template <class F>
void Fields(F& f, TimeBeforeStart& t) {
    f("SeenAt", t.SeenAt);
    f("Passed", t.Passed);
}

void PeriodTimer::Begin(std::string_view id) const { beforeStart[id].Delete(); }

TimeSpan PeriodTimer::TimeLeft(DateTime start, DateTime end, DateTime now, std::string_view id) const {
    if (start <= now) return end - now;
    constexpr std::chrono::minutes SaveInterval{1};
    const Persistent<TimeBeforeStart> saved = beforeStart[id];
    const TimeSpan length = end - start;
    TimeBeforeStart time = saved.GetOrDefault({now});
    const TimeSpan step = now - time.SeenAt;
    const bool isTime = step >= TimeSpan{} && step <= length;
    if (isTime) time.Passed += step;
    if (!isTime || step >= SaveInterval || !saved.Exists()) saved.Set({now, time.Passed});
    return length - time.Passed;
}

bool PeriodTimer::EndOrGoOn(const Persistent<DateTime>& start, const Persistent<DateTime>& end,
                            const Persistent<DateTime>& ended, DateTime now) const {
    const bool wasRunning = end.Exists();
    const Persistent<DateTime>& date = wasRunning ? end : ended;
    if (!date.Exists()) return false;
    const bool isRunning = TimeLeft(start.GetOrDefault(), date.Get(), now) > TimeSpan{};
    if (isRunning == wasRunning) return false;
    (isRunning ? end : ended).Set(date.Get());
    date.Delete();
    return true;
}
