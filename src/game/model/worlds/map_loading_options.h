// Options with which events and modes load a map under their own rules.
#pragma once

#include "base/records/asset_ref.h"

#include <string>
#include <string_view>
#include <vector>

struct AreaData;
struct GameModeData;
struct ItemListData;

struct MapLoadingOptions {
    bool UseRandomVariation = false;
    std::vector<const AreaData*> Areas;  // empty means all areas
    std::string CustomMapName;           // a text key; on the bottom bar
    int LevelNumber = 0;
    int ItemsAmount = 0;  // the maximum number of items; below 1 means all
    float ItemsScaleFactor = 1;
    int TimerSeconds = -1;  // below 0: the mode's own
    int RandomSeed = -1;    // below 0: the one saved for the map
    const GameModeData* GameModeOverride = nullptr;
    AssetRef<ItemListData> ItemListDataOverride;

    bool HasArea(std::string_view id) const;
};

// The areas to load, then what they depend on; each once. Dependencies of dependencies are not followed.
std::vector<const AreaData*> AreasWithDependencies(const MapLoadingOptions& options);
