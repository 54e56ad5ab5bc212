// The game's one pass, the Farm pass. When a season has ended, the next find starts a new one.
#pragma once

#include "ecs/entity.h"
#include "ecs/feature.h"

class Registry;

class TrovaraBattlePassFeature : public Feature {
public:
    TrovaraBattlePassFeature();
};

BattlePassEntity FarmPass();  // the current season; null while the game is not running
bool IsFarmPassButtonShown();

// The button, the banner and the intro popup.
void RegisterFarmPassViews(Registry& registry);
