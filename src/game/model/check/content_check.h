// Checks that span several records: whether each map can be completed.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/checker.h"

class AssetFiles;
class DesignFiles;
class Problems;
struct Folders;
struct MapData;

// The middle of an item's place, as the drawings count: in pixels from the upper left corner of its area.
struct HiddenPlace {
    std::string Item, Area;
    int X = 0, Y = 0;
};

// Checks that need rendering or gameplay code, which the caller supplies.
struct MapTrials {
    std::function<bool(std::string_view)> HasPicture, HasTemplate;
    // Returns the items that cannot be tapped.
    std::function<std::vector<HiddenPlace>(const MapData& map, int variant)> OutOfReach;
    const DesignFiles* Edited = nullptr;  // tells where the level editor's variants are written
};

// Call it after the content has been read.
void CheckMaps(const AssetFiles& assets, const Folders& folders, const std::vector<CheckedLanguage>& languages,
               const MapTrials& trials, Problems& problems);
