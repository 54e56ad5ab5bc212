// What a load asks for beyond the map: events and other modes play a map by rules of their own.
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
    std::vector<const AreaData*> Areas;  // none: all of the map
    std::string CustomMapName;           // on the bottom bar
    int LevelNumber = 0;
    int ItemsAmount = 0;  // at most so many items; below 1: all
    float ItemsScaleFactor = 1;
    int TimerSeconds = -1;  // below 0: the mode's own
    int RandomSeed = -1;    // below 0: the one saved for the map
    const GameModeData* GameModeOverride = nullptr;
    AssetRef<ItemListData> ItemListDataOverride;

    bool HasArea(std::string_view id) const;
};

// The areas to load, then what they depend on; each once. Dependencies of dependencies are not followed.
std::vector<const AreaData*> AreasWithDependencies(const MapLoadingOptions& options);
