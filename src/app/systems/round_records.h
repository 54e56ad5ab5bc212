// Rounds of play, as menus and popups begin and stop them.
#pragma once

#include "ecs/row.h"

struct StartRound {
    static constexpr ecs::Row Row{.Context = In::GameState,
                                  .Name = "StartRound",
                                  .Unique = true,
                                  .Events = {{On::Added, 6}},
                                  .Cleanup = {Ends::Entity, 2}};
};

// Play stands still. Whoever sets it takes it away again.
struct Pause {
    static constexpr ecs::Row Row{
        .Context = In::GameState, .Name = "Pause", .Unique = true, .Events = {{On::Added, 2}, {On::Removed, 3}}};
};
