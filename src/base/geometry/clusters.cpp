/*
 * Clusters points by repeated reassignment, much like k-means, but measures distance to a real
 * point, the member nearest to the mean. Each round derives means and centres from the members,
 * moves every point to its nearest centre and regroups. It ends when no point changes its cluster
 * or the steps run out.
 */
#include "base/geometry/clusters.h"

#include <algorithm>

#include "base/math/random.h"

static void Gather(std::vector<Cluster>& clusters, const std::vector<int>& clusterOf) {
    for (Cluster& cluster : clusters) cluster.Members.clear();
    // Going through the points in order keeps the members ascending.
    for (std::size_t i = 0; i < clusterOf.size(); ++i) clusters[clusterOf[i]].Members.push_back(static_cast<int>(i));
}

std::vector<Cluster> FindClusters(std::span<const Vec3> points, int count, int mostSteps, int seed) {
    if (std::ssize(points) < count) return {};
    RandomService random(seed);
    std::vector<Cluster> clusters(count);
    std::vector<int> clusterOf(points.size());
    // The random start is the only use of the seed.
    for (int& cluster : clusterOf) cluster = random.Int(count);
    Gather(clusters, clusterOf);

    bool hasMoved = true;
    for (int step = 0; step < mostSteps && hasMoved; ++step) {
        for (Cluster& cluster : clusters) {
            if (cluster.Members.empty()) continue;  // keeps its centre, and may win points back
            cluster.Mean = {};
            for (const int member : cluster.Members) cluster.Mean += points[member];
            cluster.Mean = cluster.Mean * (1 / static_cast<float>(cluster.Members.size()));
            const auto toMean = [&](int member) { return Distance(points[member], cluster.Mean); };
            // Of equally near members the lowest index wins, which keeps the result repeatable.
            cluster.Centre = *std::ranges::min_element(cluster.Members, {}, toMean);
        }
        hasMoved = false;
        for (std::size_t i = 0; i < points.size(); ++i) {
            const auto toCentre = [&](const Cluster& cluster) { return Distance(points[i], points[cluster.Centre]); };
            const int nearest = static_cast<int>(std::ranges::min_element(clusters, {}, toCentre) - clusters.begin());
            // Stores the new cluster and notes whether it differs from the old one.
            hasMoved |= std::exchange(clusterOf[i], nearest) != nearest;
        }
        Gather(clusters, clusterOf);
    }
    return clusters;
}
