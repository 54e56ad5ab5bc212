#include "app/systems/safe_area.h"

#include <gtest/gtest.h>

TEST(SafeArea, ACanvasGrowsByWhatStaysFree) {
    const Vec2 reference{1080, 1920};
    const SafeAreaFactor notched = SafeAreaFactor::For({.Top = 100, .Bottom = 50}, {1080, 2400}, reference);
    EXPECT_EQ(notched.BorderScreenSize, (Vec2{0, 150}));
    EXPECT_EQ(notched.BorderCanvasSize, (Vec2{0, 127.5f}));
    EXPECT_EQ(notched.RequiredCanvasSize, (Vec2{1080, 2040}));
    EXPECT_EQ(notched.CalculatePhysicalHeight(100), 85);

    const SafeAreaFactor whole = SafeAreaFactor::For({}, {1080, 2400}, reference);
    EXPECT_EQ(whole.RequiredCanvasSize, reference);
    EXPECT_EQ(whole.CalculatePhysicalHeight(100), 100);
}
