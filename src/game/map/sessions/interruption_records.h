// What interrupts free play on a map. Tutorials and boosters set these records, and game_sessions.h reads them.
#pragma once

#include "ecs/row.h"

struct ConsumableData;
struct TutorialData;

// Removing this record ends the tutorial.
struct ActiveTutorial {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ActiveTutorial", .Unique = true, .Events = {{On::Added, 6}, {On::Removed, 7}}};
    const TutorialData* Value = nullptr;
};

// The compass tutorial is running, so an arrow marks the item that the needle points at.
struct CompassTutorialActive {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "CompassTutorialActive",
                                  .Unique = true,
                                  .Events = {{On::Added, 34}, {On::Removed, 35}}};
};

struct CompassTutorialComplete {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CompassTutorialComplete", .Unique = true, .Events = {{On::Added, 36}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.Compass.TutorialComplete";
};

struct ActiveBooster {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ActiveBooster", .Unique = true, .Events = {{On::Added, 1}, {On::Removed, 2}}};
    const ConsumableData* Value = nullptr;
};
