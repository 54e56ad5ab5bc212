// The worlds that are downloaded during start-up, and the sounds that are read ahead.
#pragma once

#include <vector>

#include "app/loading/loader.h"
#include "base/records/asset_ref.h"

struct AudioClip;
struct PreWarmDownloadGroup;

struct PreWarmConfig {
    std::vector<AssetRef<PreWarmDownloadGroup>> CriticalGroups;     // the start-up waits for these
    std::vector<AssetRef<PreWarmDownloadGroup>> NonCriticalGroups;  // downloaded in the background
    std::vector<AssetRef<AudioClip>> Sounds;  // others are read when they are first heard, which delays that frame
};
template <class F>
void Fields(F& f, PreWarmConfig& c) {
    f("CriticalGroups", c.CriticalGroups);
    f("NonCriticalGroups", c.NonCriticalGroups);
    f("Sounds", c.Sounds);
}

Task<> Prewarm(Loading& loading);
