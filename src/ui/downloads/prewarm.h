// The worlds that are downloaded during start-up.
#pragma once

#include <vector>

#include "app/loading/loader.h"
#include "base/records/asset_ref.h"

struct PreWarmDownloadGroup;

struct PreWarmConfig {
    std::vector<AssetRef<PreWarmDownloadGroup>> CriticalGroups;     // the start-up waits for these
    std::vector<AssetRef<PreWarmDownloadGroup>> NonCriticalGroups;  // downloaded in the background
};
template <class F>
void Fields(F& f, PreWarmConfig& c) {
    f("CriticalGroups", c.CriticalGroups);
    f("NonCriticalGroups", c.NonCriticalGroups);
}

Task<> Prewarm(Loading& loading);
