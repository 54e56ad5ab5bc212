// How many finds open each area of a map.
#pragma once

#include <vector>

// Takes the number of items in each playable area. The first area is unlocked from the start.
std::vector<int> UnlockRequirements(const std::vector<int>& itemsInAreas);

// An area that never opens, because too few items lie in those before it.
struct AreaOutOfReach {
    int Index = 0, Needed = 0, Available = 0;
};
std::vector<AreaOutOfReach> AreasOutOfReach(const std::vector<int>& itemsInAreas);
