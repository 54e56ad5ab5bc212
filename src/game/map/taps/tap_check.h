// Part of the content check: whether every hidden item can be tapped.
#pragma once

#include <vector>

struct HiddenPlace;
struct MapData;

// Returns the items that cannot be tapped at any camera position or zoom. The items are laid out as in play,
// with all areas unlocked.
std::vector<HiddenPlace> ItemsOutOfReach(const MapData& map, int variant);
