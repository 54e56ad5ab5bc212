// Groups nearby points into clusters. The points may be map positions or RGB colours.
#pragma once

#include <span>
#include <vector>

#include "base/math/math.h"

struct Cluster {
    std::vector<int> Members;  // indices of the points, ascending
    Vec3 Mean;
    int Centre = 0;  // the member nearest to the mean
};

// The result is deterministic for a seed. It is empty if there are fewer points than clusters.
std::vector<Cluster> FindClusters(std::span<const Vec3> points, int count, int mostSteps = 100, int seed = 0);
