// What single records cannot tell: whether maps can be played to their end.
#pragma once

#include "engine/canvas/checker.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class AssetFiles;
class Problems;
struct Folders;

struct MapData;

// What those can tell who draw and play maps.
struct MapTrials {
    std::function<bool(std::string_view)> HasPicture;
    // The ids of items that no tap finds.
    std::function<std::vector<std::string>(const MapData& map, int variant)> OutOfReach;
};

// The content has been read.
void CheckMaps(const AssetFiles& assets, const Folders& folders, const std::vector<CheckedLanguage>& languages,
               const MapTrials& trials, Problems& problems);
