/*
 * Runs two well separated groups through many seeds, as the result must not depend on the random
 * start.
 */
#include "base/geometry/clusters.h"

#include <gtest/gtest.h>

#include <algorithm>

TEST(Clusters, FindsWhatLiesTogether) {
    const Vec3 points[] = {{0, 0, 0}, {10, 10, 0}, {0, 1, 0}, {10, 11, 0}, {0, 0.2f, 0}};
    for (int seed = 0; seed < 50; ++seed) {
        std::vector<Cluster> found = FindClusters(points, 2, 10, seed);
        ASSERT_EQ(found.size(), 2u);
        // Which group comes first depends on the seed.
        std::ranges::sort(found, {}, &Cluster::Members);
        EXPECT_EQ(found[0].Members, (std::vector{0, 2, 4})) << seed;
        EXPECT_EQ(found[1].Members, (std::vector{1, 3})) << seed;
        // The mean height is (0 + 1 + 0.2) / 3 = 0.4, and point 4 at 0.2 is nearest.
        EXPECT_EQ(found[0].Centre, 4) << seed;
        EXPECT_NEAR(found[0].Mean.Y, 0.4, 0.001) << seed;
    }
    EXPECT_TRUE(FindClusters(points, 6).empty());
}
