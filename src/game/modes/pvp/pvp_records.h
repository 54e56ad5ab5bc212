// A match against others.
#pragma once

#include "ecs/row.h"

enum class PvpGameState { Inactive, WaitForStageStart, Collecting, StageCompleted, Elimination, LevelEnd };

struct PvpActiveGameState {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "PvpActiveGameState", .Unique = true, .Events = {{On::Added, 164}}};
    PvpGameState Value = PvpGameState::Inactive;
};
