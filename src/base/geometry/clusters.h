// Sorts points into groups that lie together: things on a map, or colours as red, green and blue.
#pragma once

#include <span>
#include <vector>

#include "base/math/math.h"

struct Cluster {
    std::vector<int> Members;  // places in the list, in its order
    Vec3 Mean;
    int Centre = 0;  // the member nearest to the mean
};

// The same seed gives the same groups. Empty where there are fewer points than groups.
std::vector<Cluster> FindClusters(std::span<const Vec3> points, int count, int mostSteps = 100, int seed = 0);
