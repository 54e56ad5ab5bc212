/*
 * Checks rounding, relative comparison and the small helpers, mainly at halves, at zero and at
 * very large values.
 */
#include "base/math/numbers.h"

#include <gtest/gtest.h>

#include "base/core/error.h"

TEST(Numbers, RoundHalvesToTheEvenNeighbour) {
    const struct {
        double Value, Rounded;
    } cases[] = {
        {Rounded(2.5, 0), 2},
        {Rounded(3.5, 0), 4},
        {Rounded(-2.5, 0), -2},
        {Rounded(0.125, 2), 0.12},
        {Rounded(0.575, 2), 0.57},
        {Rounded(0.1234, 1), 0.1},
        {Rounded(1e300, 15), 1e300},
        {RoundedToStep(7, 5), 5},
        {RoundedToStep(12.5, 5), 10},
        {RoundedToStep(17.5, 5), 20},
        {RoundedToDigits(12345, 2), 12000},
        {RoundedToDigits(-987.6, 1), -1000},
        {RoundedToDigits(0.0012345, 3), 0.00123},
        {RoundedToDigits(0, 0), 0},
    };
    // 0.125 is exact in binary, so it is a true half and goes to 0.12. 0.575 is stored slightly
    // too low and therefore rounds down.
    for (const auto& c : cases) EXPECT_DOUBLE_EQ(c.Value, c.Rounded);
    EXPECT_THROW(RoundedToDigits(5, 0), ArgumentError);
}

TEST(Numbers, CompareAndShareOut) {
    EXPECT_TRUE(IsAbout(1.0f, 1.0000009f));
    EXPECT_FALSE(IsAbout(1.0f, 1.000002f));
    // The tolerance grows with the values: about 2000 here, but next to nothing when comparing 0
    // with 1e-9.
    EXPECT_TRUE(IsAbout(-2e9, -2e9 - 1));
    EXPECT_FALSE(IsAbout(0.0, 1e-9));
    EXPECT_EQ(Ratio(1, 4), 0.25f);
    EXPECT_EQ(Ratio(3, 0), 0);
    EXPECT_EQ(SumUpTo(4), 10);
}
