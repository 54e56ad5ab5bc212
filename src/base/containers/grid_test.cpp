/*
 * Checks grid directions, points and areas against values worked out by hand. Y points up and
 * positive turns run counterclockwise, so the angles rise from 0 at Right to 270 at Down. The
 * tests go from turns, through ties and rounding, to the bounds and sides of an area.
 */
#include "base/containers/grid.h"

#include <gtest/gtest.h>

using enum CardinalDirection;

TEST(Grid, TurnsByQuarters) {
    struct Case {
        CardinalDirection Direction, Left, Right, ThreeBack;
        GridPoint Drawn;  // what was at 2, 1
        float Angle;
    };
    const Case cases[] = {
        {Right, Up, Down, Up, {2, 1}, 0},
        {Up, Left, Right, Left, {-1, 2}, 90},
        {Left, Down, Up, Down, {-2, -1}, 180},
        {Down, Right, Left, Right, {1, -2}, 270},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Turned(c.Direction, 1), c.Left) << c.Angle;
        EXPECT_EQ(Turned(c.Direction, -1), c.Right) << c.Angle;
        EXPECT_EQ(Turned(c.Direction, -3), c.ThreeBack) << c.Angle;
        // A quarter turn takes x, y to -y, x, so 2, 1 lands on -1, 2 for Up.
        EXPECT_EQ(Turned(GridPoint{2, 1}, c.Direction), c.Drawn) << c.Angle;
        EXPECT_EQ(AngleOf(c.Direction), c.Angle);
        EXPECT_EQ(DirectionOf(StepTo(c.Direction)), c.Direction);
        EXPECT_EQ(IsUpright(c.Direction), c.Angle == 90 || c.Angle == 270);
        EXPECT_EQ(Reach(StepTo(c.Direction), c.Direction), 1);
    }
}

TEST(Grid, KnowsWhatLiesSideBySide) {
    // Ties are settled here: the diagonals 1, 1 and -1, -1 go to the vertical direction, and a
    // zero way counts as Down.
    const std::pair<Vec2, CardinalDirection> ways[] = {
        {{1, 1}, Up}, {{-1, -1}, Down}, {{0, 0}, Down}, {{-2, 1}, Left}, {{0.5f, -0.4f}, Right}};
    for (const auto& [way, direction] : ways) EXPECT_EQ(DirectionOf(way), direction) << way.X << ", " << way.Y;

    const std::pair<GridPoint, bool> others[] = {{{1, 0}, true},  {{0, 1}, true},  {{2, 2}, false},
                                                 {{1, 1}, false}, {{1, 3}, false}, {{5, 1}, false}};
    for (const auto& [other, isNext] : others) EXPECT_EQ(AreNeighbours({1, 1}, other), isNext) << other.X << other.Y;
    EXPECT_EQ(ToGrid({-0.5f, 0.6f}), (GridPoint{-1, 0}));
    // The default above rounds down, while nearbyint takes the tie -0.5 to the even 0, and 0.6 to
    // 1.
    EXPECT_EQ(ToGrid({-0.5f, 0.6f}, std::nearbyint), (GridPoint{0, 1}));
    EXPECT_EQ(Vec3(GridPoint3{1, 1, 1} + GridPoint3{2, 3, 6}), (Vec3{3, 4, 7}));
    EXPECT_EQ(AngleOf(OrdinalDirection::BottomLeft), 225);
}

TEST(Grid, AreasHaveCellsAndSides) {
    // After both joins the area spans x 1 to 3 and y 0 to 2 with exclusive upper bounds, hence
    // four cells.
    const GridRect area = GridRect{{1, 1}, {1, 1}}.Joined({3, 0}).Joined({2, 2});
    EXPECT_EQ(area.Cells(), (std::vector<GridPoint>{{1, 0}, {2, 0}, {1, 1}, {2, 1}}));
    const std::pair<CardinalDirection, Vec2> sides[] = {
        {Right, {3.5f, 1}}, {Up, {2, 2.5f}}, {Left, {0.5f, 1}}, {Down, {2, -0.5f}}};
    for (const auto& [side, place] : sides) EXPECT_EQ(SideOf(Rect(area), side, 0.5f), place) << AngleOf(side);
}
