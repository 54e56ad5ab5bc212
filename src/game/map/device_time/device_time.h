// The clock of the calendar, offers and events: the device's time plus an offset for testers. Records signal each new
// second, minute, hour and day:
//
//   ChestSystem::ChestSystem() : Reactive(Added<DeviceTimeSeconds>(), [](GameEntity) { ... }) {}
//
// Something that continues while the game is closed saves the time at which it began, and must bear a clock that is set
// back: a wait uses StartOfWait, and a period that ends, such as an offer's, uses PeriodTimer (period_timer.h).
#pragma once

#include <functional>

#include "base/core/clock.h"
#include "ecs/contexts.h"

// Each tick has its time and the time since the previous tick. After a pause, Delta can exceed the tick's unit.
struct DeviceTimeSeconds {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DeviceTimeSeconds", .Unique = true};
    DateTime UpdateTime;
    TimeSpan Delta{};
};
struct DeviceTimeMinutes {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "DeviceTimeMinutes", .Unique = true, .Events = {{On::Added, 66}}};
    DateTime UpdateTime;
    TimeSpan Delta{};
};
struct DeviceTimeHours {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "DeviceTimeHours", .Unique = true, .Events = {{On::Added, 65}}};
    DateTime UpdateTime;
    TimeSpan Delta{};
};
struct DeviceTimeDay {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DeviceTimeDay", .Unique = true};
    DateTime UpdateTime;
    TimeSpan Delta{};
};

// The offset that testers add. It is not saved.
struct DeviceTimeDebugOffset {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "DeviceTimeDebugOffset", .Unique = true, .Events = {{On::Added, 64}}};
    TimeSpan Value{};
};

struct DebugPage;

DateTime DeviceTime();  // local time, for the calendar
DateTime DeviceTimeUtc();
DateTime DeviceDay();                   // the start of today, in local time
TimeSpan TimeUntil(DateTime utc);       // zero once the time has passed
void AddToDeviceTime(TimeSpan change);  // for testers

// When a wait began, from its saved UTC time. If the clock was ahead then, that time may still be to come: the wait
// begins again now, which `save` stores, so that it never lasts longer than it should.
DateTime StartOfWait(DateTime saved, const std::function<void(DateTime)>& save);

DebugPage DeviceTimePage();

class DeviceTimeSystem {
public:
    void Initialise(GameContext& game) { Execute(game); }  // other systems read the day in their Initialise
    void Execute(GameContext& game);
};
