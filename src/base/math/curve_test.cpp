/*
 * Checks that curves pass through their keys, hold their end values outside them and give 0
 * without keys, and that gradients blend linearly.
 */
#include "base/math/curve.h"

#include <gtest/gtest.h>

TEST(Curve, GoesThroughItsKeysAndStopsAtTheEnds) {
    const Curve line = Curve::Line();
    for (const float time : {0.0f, 0.25f, 0.5f, 1.0f}) EXPECT_FLOAT_EQ(line(time), time);

    const Curve jump = {{{0, 0, 0, 4}, {0.5f, 1, 0, 0}, {1, 1, 0, 0}}};
    // At 0.25, halfway to the second key, the values give 0.5 and the outgoing slope adds 4 * 0.5
    // * 0.125 = 0.25.
    const std::pair<float, float> expected[] = {{-1, 0}, {0, 0}, {0.25f, 0.75f}, {0.375f, 0.9375f}, {0.5f, 1}, {2, 1}};
    for (const auto& [time, value] : expected) EXPECT_FLOAT_EQ(jump(time), value) << time;
    EXPECT_EQ(Curve()(0.5f), 0);

    const Gradient dawn = {{{0, Color::FromHex(0x000000FF)}, {2, Color::FromHex(0xFF0000FF)}}};
    EXPECT_EQ(dawn(1), (Color{0.5f, 0, 0, 1}));
}
