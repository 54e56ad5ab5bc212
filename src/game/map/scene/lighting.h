// Marks the scene's directional light, if the game uses one.
#pragma once

#include "ecs/contexts.h"

struct DirectionalLight {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "DirectionalLight", .Unique = true};
};

// Resets the lighting when the game starts.
struct ApplyLightingConfigSystem {
    void Initialise(GameContext& game, const AppContext& app);
};
