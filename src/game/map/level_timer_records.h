// The timer of timed modes. All values are in seconds.
#pragma once

#include "ecs/row.h"

// The values are not needed here: a scoped enum has a fixed underlying type, so its size is known.
enum class TimerType;

// Unlike the records below, its row asks for neither Unique nor EndsWithMap. The type of its first
// field needs the leading colons, because the field has the same name.
struct StartLevelTimerRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "StartLevelTimerRequest"};
    ::TimerType TimerType = {};
    float CurrentSeconds = 0, TotalSeconds = 0;
};
struct LevelTimer {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelTimer", .Unique = true, .EndsWithMap = true, .Events = {{On::Added, 128}}};
    float Value = 0;
};
struct LevelTimerType {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LevelTimerType", .Unique = true, .EndsWithMap = true};
    TimerType Value = {};
};
// It has no value: being present is what it says.
struct LevelTimerPaused {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "LevelTimerPaused",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 129}}};
};
struct LevelTimerStopped {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "LevelTimerStopped", .Unique = true, .EndsWithMap = true};
};
// LevelTimerStopped lists no event in its row. This record does, so listeners can react to it and
// read the time from it.
struct LevelTimerStoppedTime {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "LevelTimerStoppedTime",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 130}}};
    float Value = 0;
};
// A countdown has reached zero.
struct Timeout {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Timeout", .Unique = true, .EndsWithMap = true, .Events = {{On::Added, 253}}};
};
