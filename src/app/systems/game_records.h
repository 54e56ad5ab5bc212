// A game that the app hosts. Each has one entity.
#pragma once

#include <string>

#include "ecs/row.h"

class IGame;

struct GameRecord {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Game", .Lookup = ecs::Lookup::One};
    std::string GameName;
    IGame* Game = nullptr;
};

// Marks the entity of the running game.
struct ActiveGame {
    static constexpr ecs::Row Row{
        .Context = In::App, .Name = "ActiveGame", .Unique = true, .Events = {{On::Added, 1}, {On::Removed, 2}}};
};

struct RequestGameSwitch {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "RequestGameSwitch", .Unique = true};
    std::string Value;
};

// The entity's view returns to its pool when the entity is destroyed.
struct Pooled {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Pooled"};
};
