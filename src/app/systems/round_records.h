// The records of rounds and their scores. Menus and popups start and stop rounds.
#pragma once

#include "ecs/row.h"

struct StartRound {
    static constexpr ecs::Row Row{.Context = In::GameState,
                                  .Name = "StartRound",
                                  .Unique = true,
                                  .Events = {{On::Added, 6}},
                                  .Cleanup = {Ends::Entity, 2}};
};

struct RoundStarted {
    static constexpr ecs::Row Row{
        .Context = In::GameState, .Name = "RoundStarted", .Unique = true, .Events = {{On::Added, 4}}};
};

// Play is paused. The code that sets this flag must also clear it.
struct Pause {
    static constexpr ecs::Row Row{
        .Context = In::GameState, .Name = "Pause", .Unique = true, .Events = {{On::Added, 2}, {On::Removed, 3}}};
};

struct Score {
    static constexpr ecs::Row Row{
        .Context = In::GameState, .Name = "Score", .Unique = true, .Events = {{On::Added, 5}}};
    int Value = 0;
};

struct HighScore {
    static constexpr ecs::Row Row{
        .Context = In::GameState, .Name = "HighScore", .Unique = true, .Events = {{On::Added, 1}}};
    int Value = 0;
};
