// The lantern lights a circle at a fixed place of the screen. Items glow while it covers them, and for a while after.
#pragma once

#include <string>

#include "base/tasks/scope.h"
#include "ecs/feature.h"

class Problems;

bool IsLanternUnlockedAndAvailableOnInventory();

// For an event that gives the lantern away: unlocks it, with one to try. Does nothing if it is unlocked or disabled.
void UnlockLanternForFree();

void CheckLanternConfig(const std::string& file, Problems& problems);

class LanternFeature : public Feature {
public:
    LanternFeature();

private:
    Scope burning{"lantern"};
};
