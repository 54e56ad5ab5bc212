// The Challenges page: a card for each special and each hard map.
#pragma once

#include "ecs/row.h"

class GameContext;
class Registry;
struct MapData;
struct WorldData;

// One challenge of the page. The entities are created in display order.
struct SpecialLevelData {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SpecialLevelData"};
    const ::WorldData* WorldData = nullptr;
    const ::MapData* MapData = nullptr;
};

// Lists the challenges and gives their tab its lock and its news.
struct InitializeChallengesSystem {
    void Initialise(GameContext& game);
};

void RegisterChallengesTab(Registry& registry);
