// The sun of a game, for one whose scene has it.
#pragma once

#include "ecs/contexts.h"

struct DirectionalLight {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DirectionalLight", .Unique = true};
};

// Once each time the game begins: the light of the time before goes.
struct ApplyLightingConfigSystem {
    void Initialise(GameContext& game, const AppContext& app);
};
