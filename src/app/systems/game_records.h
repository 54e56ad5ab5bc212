// Which game is hosted, and what its entities say of their end.
#pragma once

#include <string>

#include "ecs/row.h"

class IGame;

struct GameRecord {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Game", .Lookup = ecs::Lookup::One};
    std::string GameName;
    IGame* Game = nullptr;
};

// On the entity of the game that is played.
struct ActiveGame {
    static constexpr ecs::Row Row{
        .Context = In::App, .Name = "ActiveGame", .Unique = true, .Events = {{On::Added, 1}, {On::Removed, 2}}};
};

struct RequestGameSwitch {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "RequestGameSwitch", .Unique = true};
    std::string Value;
};

// The view of such an entity goes back to its pool when the entity ends.
struct Pooled {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Pooled"};
};
