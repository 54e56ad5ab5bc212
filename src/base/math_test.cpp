/*
 * Checks InverseLerp and Rounded against small tables, comparing exactly.
 */
#include "base/math.h"

#include <gtest/gtest.h>

TEST(Math, InverseLerpStaysWithinItsEnds) {
    const struct {
        float From, To, Value, Way;
    } cases[] = {{0, 10, 2.5f, 0.25f}, {0, 10, 15, 1}, {0, 10, -1, 0}, {10, 0, 2.5f, 0.75f}, {4, 4, 3, 0}};
    for (const auto& c : cases) EXPECT_EQ(InverseLerp(c.From, c.To, c.Value), c.Way) << c.Value;
}

TEST(Math, RoundsHalvesToTheEvenNeighbour) {
    // 0.125 is an exact tie in binary and goes to the even 0.12, while 0.575 is stored slightly
    // below its written value.
    const struct {
        double Value;
        int Decimals;
        double Rounded;
    } cases[] = {{2.5, 0, 2}, {3.5, 0, 4}, {-2.5, 0, -2}, {0.125, 2, 0.12}, {0.575, 2, 0.57}, {0.1234, 1, 0.1}};
    for (const auto& c : cases) EXPECT_EQ(Rounded(c.Value, c.Decimals), c.Rounded) << c.Value;
}
