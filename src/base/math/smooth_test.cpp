#include "base/math/smooth.h"

#include <gtest/gtest.h>

// After one smooth time six tenths of the way lie behind it, whatever the frame rate, and it never passes the goal.
TEST(Smooth, ArrivesAtEveryFrameRate) {
    for (const float seconds : {1 / 30.0f, 1 / 60.0f, 1 / 120.0f}) {
        float at = 0, velocity = 0, before = 0;
        for (float time = 0; time < 3; time += seconds) {
            before = at;
            at = Smooth(at, 10, velocity, 0.5f, seconds);
            EXPECT_GE(at, before);
            EXPECT_LE(at, 10);
            if (time < 0.5f && time + seconds >= 0.5f) EXPECT_NEAR(at, 5.95f, 0.1f) << seconds;
        }
        EXPECT_NEAR(at, 10, 1e-3);
    }
}

TEST(Smooth, KeepsToItsSpeedAndTheShortestWay) {
    Vec3 velocity;
    Vec3 at;
    for (int i = 0; i < 60; ++i) at = Smooth(at, {30, 40, 0}, velocity, 0.3f, 1 / 60.0f, 5);
    EXPECT_NEAR(Length(at.XY()), 5, 0.6);  // five a second
    EXPECT_NEAR(at.Y / at.X, 4 / 3.0f, 1e-4);

    float turning = 0;
    EXPECT_GT(SmoothAngle(350, 10, turning, 0.3f, 0.1f), 350);
    EXPECT_EQ(Smooth(3.0f, 4.0f, turning, 0.3f, 0), 3);  // time stands still

    struct Case {
        float from, to, turn;
    };
    for (const Case c : {Case{350, 10, 20}, {10, 350, -20}, {0, 180, 180}, {0, -180, 180}, {-90, 630, 0}}) {
        EXPECT_NEAR(ShortestTurn(c.from, c.to), c.turn, 1e-4) << c.from << " to " << c.to;
    }
    EXPECT_NEAR(AngleOf({0, -1}), -90, 1e-4);
}
