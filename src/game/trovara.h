// The game that the app hosts.
#pragma once

#include "app/systems/game.h"

class Trovara : public IGame {
public:
    std::string_view Name() const override { return "Trovara"; }
    void AddSystems(ViewBarrier& systems, AfterEventsBarrier& afterEvents) override;
};
