#pragma once

#include "ecs/row.h"

// Set while the level editor runs in place of the game. It shows maps with the game's own camera and views.
struct TrovaraLevelEditor {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraLevelEditor", .Unique = true, .Record = "Trovara.LevelEditorComponent"};
};
