// For the content check: whether fingers can reach everything that is hidden.
#pragma once

#include <string>
#include <vector>

struct MapData;

// The ids of items that no tap finds, wherever the camera is and however near. The map's items are laid out as they are
// when it is played, with all areas open.
std::vector<std::string> ItemsOutOfReach(const MapData& map, int variant);
