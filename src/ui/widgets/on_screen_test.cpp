#include "ui/widgets/on_screen.h"

#include <gtest/gtest.h>

TEST(OnScreen, CountsCorners) {
    struct Case {
        Rect Where;
        int Corners;
    };
    const Case cases[] = {
        {{{0, 0}, {99, 99}}, 4},     {{{0, 0}, {100, 99}}, 2},
        {{{-1, -1}, {50, 50}}, 1},   {{{-5, 10}, {105, 20}}, 0},  // it lies across the whole screen
        {{{200, 10}, {300, 20}}, 0},
    };
    for (const Case& c : cases) EXPECT_EQ(CornersOnScreen(c.Where, {100, 100}), c.Corners) << c.Where.Min.X;
}
