// The time by which the game keeps its calendar, offers and events: that of the phone, which testers may shift. Whoever
// waits for the next second, minute, hour or day hears it from a record:
//
//     ChestSystem::ChestSystem() : Reactive(Added<DeviceTimeSeconds>(), [](GameEntity) { ... }) {}
//
// What goes on while the game is closed is kept as the time at which it ends:
//
//     const Persistent<DateTime> ChestOpens{"Game.Trovara.ChestOpens"};
//     const TimeSpan left = TimeUntil(ChestOpens.Get());
#pragma once

#include "base/core/clock.h"
#include "ecs/contexts.h"

// Each says when it came and how long after the one before; after a pause that is longer than its unit.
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

// What testers add; a restart forgets it.
struct DeviceTimeDebugOffset {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "DeviceTimeDebugOffset", .Unique = true, .Events = {{On::Added, 64}}};
    TimeSpan Value{};
};

struct DebugPage;

DateTime DeviceTime();  // where the player is; for the calendar
DateTime DeviceTimeUtc();
DateTime DeviceDay();                   // midnight of today, where the player is
TimeSpan TimeUntil(DateTime utc);       // none once it has come
void AddToDeviceTime(TimeSpan change);  // for testers

DebugPage DeviceTimePage();

class DeviceTimeSystem {
public:
    void Initialise(GameContext& game) { Execute(game); }  // others read the day when they begin
    void Execute(GameContext& game);
};
