/*
 * Checks the geometry helpers on small cases worked out by hand, with an eye on degenerate input
 * such as empty ranges, lines without length and empty lists.
 */
#include "base/math/math.h"

#include <gtest/gtest.h>

#include <vector>

TEST(Math, InverseLerpStaysWithinItsEnds) {
    const struct {
        // With the ends reversed, -7.5 / -10 still gives 0.75. Equal ends give 0, because Ratio
        // returns 0 for a zero whole.
        float From, To, Value, Way;
    } cases[] = {{0, 10, 2.5f, 0.25f}, {0, 10, 15, 1}, {0, 10, -1, 0}, {10, 0, 2.5f, 0.75f}, {4, 4, 3, 0}};
    for (const auto& c : cases) EXPECT_EQ(InverseLerp(c.From, c.To, c.Value), c.Way) << c.Value;
}

TEST(Math, PlacesMeet) {
    struct Case {
        const char* Name;
        Vec2 Value, Expected;
    };
    // A step of -1 over a distance of 10 is a Lerp by -0.1, hence (0, 0). With no distance there
    // is no direction to move away in, so the point stays. Beside the line, Along gives 10 / 25 =
    // 0.4, which is x = 3; it is not clamped, so a place before the line gives -0.2.
    const Case cases[] = {
        {"a step", MoveTowards(Vec2{1, 0}, {11, 0}, 3), {4, 0}},
        {"not beyond", MoveTowards(Vec2{1, 0}, {11, 0}, 30), {11, 0}},
        {"away", MoveTowards(Vec2{1, 0}, {11, 0}, -1), {0, 0}},
        {"from there", MoveTowards(Vec2{1, 0}, {1, 0}, -1), {1, 0}},
        {"beside a line", Lerp(Vec2{1, 1}, {6, 1}, Along({1, 1}, {6, 1}, {3, 4})), {3, 1}},
        {"before a line", Lerp(Vec2{1, 1}, {6, 1}, Along({1, 1}, {6, 1}, {0, 4})), {0, 1}},
        {"a line without length", Lerp(Vec2{1, 1}, {1, 1}, Along({1, 1}, {1, 1}, {3, 4})), {1, 1}},
        {"low corner", Rect{{0, 0}, {2, 3}}.Common({{1, -1}, {4, 2}}).Min, {1, 0}},
        {"high corner", Rect{{0, 0}, {2, 3}}.Common({{1, -1}, {4, 2}}).Max, {2, 2}},
    };
    for (const Case& c : cases) EXPECT_EQ(c.Value, c.Expected) << c.Name << ": " << c.Value.X << ", " << c.Value.Y;

    const std::vector<Vec3> path = {{0, 0, 0}, {3, 4, 0}, {3, 4, 12}};
    EXPECT_EQ(PathLength(path), 17);
    EXPECT_EQ(MeanOf(path), (Vec3{2, 8 / 3.0f, 4}));
    EXPECT_EQ(MeanOf(std::vector<Vec2>()), Vec2());
    EXPECT_EQ(LowCorner(Vec3{1, 2, 3}, Vec3{3, 2, 1}), (Vec3{1, 2, 1}));
    EXPECT_EQ(Cross({1, 0, 0}, {0, 1, 0}), (Vec3{0, 0, 1}));
    EXPECT_NEAR(Distance(Heading(90), {0, 1}), 0, 1e-6);
}

TEST(Math, ColoursFadeToGreyAndGrowStronger) {
    const Color red{1, 0, 0, 0.5f};
    EXPECT_EQ(red.Saturated(0), (Color{0.3f, 0.3f, 0.3f, 0.5f}));
    EXPECT_EQ(red.Saturated(1), red);
    // Twice the distance from grey: 0.3 + 0.7 * 2. The result is not clamped to 1.
    EXPECT_FLOAT_EQ(red.Saturated(2).R, 1.7f);
}
