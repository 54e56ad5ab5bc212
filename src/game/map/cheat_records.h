// Flags set from the debug panel. They are not saved.
#pragma once

#include "ecs/row.h"

// Reveals the matching item once the first of a pair is selected.
struct EasyPairsCheat {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Cheat_EasyPairs", .Unique = true};
};
// Places all items of the level design, ignoring the mode's item limit.
struct SeeAllRandomMapItemsCheat {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Cheat_SeeAllRandomMapItems", .Unique = true};
};
