// Part of the content check: whether every hidden item can be tapped.
#pragma once

#include <string>
#include <vector>

struct MapData;

// Returns the ids of items that cannot be tapped at any camera position or zoom. The items are laid out as in play,
// with all areas unlocked.
std::vector<std::string> ItemsOutOfReach(const MapData& map, int variant);
