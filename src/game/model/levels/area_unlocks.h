// How many finds open each area of a map.
#pragma once

#include <vector>

// Takes the number of items in each playable area. The first area is unlocked from the start.
std::vector<int> UnlockRequirements(const std::vector<int>& itemsInAreas);
