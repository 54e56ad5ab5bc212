// What testers have switched on in the debug panel. A new start forgets it.
#pragma once

#include "ecs/row.h"

// The second half of a pair shows itself.
struct EasyPairsCheat {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Cheat_EasyPairs", .Unique = true};
};
// Maps hide all items of their design, whatever the limit of their mode.
struct SeeAllRandomMapItemsCheat {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Cheat_SeeAllRandomMapItems", .Unique = true};
};
