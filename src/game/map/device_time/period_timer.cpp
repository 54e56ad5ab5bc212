#include "game/map/device_time/period_timer.h"

#include <algorithm>

void PeriodTimer::Begin(std::string_view id) const { wrongSince[id].Delete(); }

TimeSpan PeriodTimer::TimeLeft(DateTime start, DateTime end, DateTime now, std::string_view id) const {
    if (start <= now) return end - now;
    const Persistent<DateTime> since = wrongSince[id];
    if (!since.Exists() || since.Get() > now) since.Set(now);
    return end - start - std::max(now - since.Get(), TimeSpan{});  // a saved time is rounded
}
