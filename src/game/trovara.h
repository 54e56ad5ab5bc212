// The game that the app hosts.
#pragma once

#include "level_loop/level_provider.h"

class Trovara : public ILevelBasedGame {
public:
    std::string_view Name() const override { return "Trovara"; }
    void AddSystems(ViewBarrier& systems, AfterEventsBarrier& afterEvents) override;

    // Only while the game is active: the provider holds the textures of a map, so it ends with the systems.
    ILevelProvider& LevelProvider() override;
};
