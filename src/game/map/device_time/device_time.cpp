#include "game/map/device_time/device_time.h"

#include <algorithm>

#include "app/debug/debug_page.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/sessions_service.h"
#include "base/core/log.h"
#include "ecs/value_of.h"
#include "ui/texts/durations.h"

using namespace std::chrono_literals;

static const Logger logger{"DeviceTime"};

static TimeSpan Offset() { return ValueOf<DeviceTimeDebugOffset>(); }

DateTime DeviceTime() { return The<Clock>().LocalNow() + Offset(); }
DateTime DeviceTimeUtc() { return The<Clock>().UtcNow() + Offset(); }
DateTime DeviceDay() { return std::chrono::floor<std::chrono::days>(DeviceTime()); }
TimeSpan TimeUntil(DateTime utc) { return std::max(utc - DeviceTimeUtc(), TimeSpan{}); }

DateTime StartOfWait(DateTime saved, const std::function<void(DateTime)>& save) {
    const DateTime now = DeviceTimeUtc();
    if (saved <= now) return saved;
    save(now);
    return now;
}

void AddToDeviceTime(TimeSpan change) {
    Game().Replace(DeviceTimeDebugOffset{Offset() + change});
    logger.Debug("Device Date + Debug {}", ToText(DeviceTime()));
}

// Raises the tick if it is due and returns whether it was. It is due one unit after the last tick or, with
// `byCalendar`, when the calendar enters the next unit. A clock that was set back restarts the tick with no time
// passed.
template <class Tick, class Unit>
static bool Tell(GameContext& game, DateTime now, Unit unit, bool byCalendar = true) {
    const Tick* last = game.Find<Tick>();
    const TimeSpan passed = last ? now - last->UpdateTime : TimeSpan{};
    const bool isNext =
        last && byCalendar && std::chrono::floor<Unit>(now) != std::chrono::floor<Unit>(last->UpdateTime);
    if (last && passed >= TimeSpan{} && passed < unit && !isNext) return false;
    game.Replace(Tick{now, std::max(passed, TimeSpan{})});
    return true;
}

// The minutes are checked only on a tick of the seconds, and the hours and days only on a tick of the minutes. No tick
// comes while the player is away, so timers and opponents rest.
void DeviceTimeSystem::Execute(GameContext& game) {
    if (The<AppPausedService>().IsAway()) return;
    const DateTime now = DeviceTime();
    if (!Tell<DeviceTimeSeconds>(game, now, 1s, false) || !Tell<DeviceTimeMinutes>(game, now, 1min)) return;
    Tell<DeviceTimeHours>(game, now, 1h);
    Tell<DeviceTimeDay>(game, now, std::chrono::days(1));
}

static std::string SessionLength() {
    return GetReadableTimeSpan(The<SessionsService>().SessionStartTime(), DeviceTimeUtc());
}

DebugPage DeviceTimePage() {
    return {"04_Device Time",
            {
                {.Name = "Now", .Value = [] { return FormatText("{0:yyyy-MM-dd HH:mm:ss}", {DeviceTime()}); }},
                {.Name = "This session", .Value = SessionLength},
                {.Name = "Add20SecondsToDeviceTime", .Run = [] { AddToDeviceTime(20s); }},
                {.Name = "Add1MinuteToDeviceTime", .Run = [] { AddToDeviceTime(1min); }},
                {.Name = "Add20MinutesToDeviceTime", .Run = [] { AddToDeviceTime(20min); }},
                {.Name = "Add1HourToDeviceTime", .Run = [] { AddToDeviceTime(1h); }},
                {.Name = "Add1DayToDeviceTime", .Run = [] { AddToDeviceTime(24h); }},
                {.Name = "Subtract1MinuteToDeviceTime", .Run = [] { AddToDeviceTime(-1min); }},
                {.Name = "Subtract20MinutesToDeviceTime", .Run = [] { AddToDeviceTime(-20min); }},
                {.Name = "Subtract1HourToDeviceTime", .Run = [] { AddToDeviceTime(-1h); }},
                {.Name = "Subtract1DayToDeviceTime", .Run = [] { AddToDeviceTime(-24h); }},
            }};
}
