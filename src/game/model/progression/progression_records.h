// Records that the rules of progression read.
#pragma once

#include "ecs/row.h"

// Set from the debug panel: every world and map counts as unlocked until the game is restarted.
struct AllMapsUnlockedCheat {
    static constexpr ecs::Row Row{.Context = In::App, .Name = "Cheat_AllMapsUnlocked", .Unique = true};
};
