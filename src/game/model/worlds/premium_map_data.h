// A world that is bought or earned instead of unlocked by progress.
#pragma once

#include "base/records/asset_ref.h"

#include <vector>

struct WorldData;

struct PremiumMapData {
    AssetRef<::WorldData> WorldData;
};

struct TrovaraPremiumMapsConfig {
    std::vector<AssetRef<PremiumMapData>> PremiumMapDatas;
};

template <class F>
void Fields(F& f, PremiumMapData& m) {
    f("WorldData", m.WorldData);
}
template <class F>
void Fields(F& f, TrovaraPremiumMapsConfig& c) {
    f("PremiumMapDatas", c.PremiumMapDatas);
}
