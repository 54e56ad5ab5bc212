// The systems that run all passes.
#pragma once

#include "ecs/entity.h"
#include "ecs/feature.h"

struct DebugPage;

// Add it after the system that creates the passes.
class BattlePassFeature : public Feature {
public:
    BattlePassFeature();
};

// For a game with numbered levels: starts passes on completed levels and opens their intro popup. Trovara does not run
// it. Add it before BattlePassFeature.
class BattlePassLevelFeature : public Feature {
public:
    BattlePassLevelFeature();
};

// Creates the rewards of a new pass entity, restores what was stored, and resumes or ends its run.
void SetUpBattlePass(BattlePassEntity pass);

DebugPage BattlePassCheats(BattlePassEntity pass);
