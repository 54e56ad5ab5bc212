// A short level cut from a map. Events and duels are made of these.
#pragma once

#include <vector>

#include "base/records/asset_ref.h"

struct AreaData;
struct MapData;
struct MapLoadingOptions;

struct EventLevelData {
    AssetRef<MapData> Map;
    std::vector<AssetRef<AreaData>> SelectedAreas;  // empty: one playable area of the map, drawn at random
    int ItemsAmount = 0;                            // below 1 means all
    float ItemsScaleFactor = 1;
    bool ForceRandomSeed = false;  // a new layout on every load, instead of the one saved for the map

    MapLoadingOptions CreateMapLoadingOptions(bool useRandomVariation) const;
};

template <class F>
void Fields(F& f, EventLevelData& l) {
    f("Map", l.Map);
    f("SelectedAreas", l.SelectedAreas);
    f("ItemsAmount", l.ItemsAmount);
    f("ItemsScaleFactor", l.ItemsScaleFactor);
    f("ForceRandomSeed", l.ForceRandomSeed);
}
