// How many finds open each area of a map.
#pragma once

#include <vector>

// For the playable areas, which hide so many items each; the first is open at once.
std::vector<int> UnlockRequirements(const std::vector<int>& itemsInAreas);
