// Worlds that are brought to the device while the game starts.
#pragma once

#include <vector>

#include "app/startup/loader.h"
#include "base/records/asset_ref.h"

struct ContentPackage;

struct PreWarmConfig {
    std::vector<AssetRef<ContentPackage>> CriticalGroups;     // the game starts when all of them are there
    std::vector<AssetRef<ContentPackage>> NonCriticalGroups;  // nobody waits for these
};
template <class F>
void Fields(F& f, PreWarmConfig& c) {
    f("CriticalGroups", c.CriticalGroups), f("NonCriticalGroups", c.NonCriticalGroups);
}

Task<> Prewarm(Loading& loading);
