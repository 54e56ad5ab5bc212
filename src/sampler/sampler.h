// A small game that shows how to use the level loop. Level n has n stars to tap and one thing to avoid. Testers reach
// it on the debug page "Game Switcher".
#pragma once

#include "level_loop/level_provider.h"

class Registry;

class SamplerLevelProvider : public AbstractDefaultLevelProvider {
public:
    void Initialize() override;
    void CreateLevel(int level) override;

private:
    GameEntity gameUi;
};

class Sampler : public ILevelBasedGame {
public:
    std::string_view Name() const override { return "Sampler"; }
    void AddSystems(ViewBarrier& systems, AfterEventsBarrier& afterEvents) override;
    ILevelProvider& LevelProvider() override { return provider; }

private:
    SamplerLevelProvider provider;
};

void RegisterSampler(Registry& registry);
