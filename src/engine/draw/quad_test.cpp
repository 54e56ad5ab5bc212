/*
 * Checks ClipFrom on upright, turned and twisted quads. Upright results are compared corner by
 * corner, turned ones by the total area of their pieces, and the twisted one by its bounds, since
 * the number and order of pieces do not matter there.
 */
#include "engine/draw/quad.h"

#include <gtest/gtest.h>

namespace {

// 10 x 10 units that show 100 x 100 pixels; red grows to the right.
Quad Sample() {
    // V grows downwards and Y upwards, so the lower corners have V = 3200, which is 100 pixels of
    // 32 steps.
    const auto vertex = [](float x, float y, int u, int v, std::uint8_t red) {
        return Vertex{{x, y},
                      static_cast<std::uint16_t>(u),
                      static_cast<std::uint16_t>(v),
                      3,
                      0,
                      0,
                      Shading::Picture,
                      Color{static_cast<float>(red) / 255, 0, 0, 1}};
    };
    return {vertex(0, 0, 0, 3200, 0), vertex(10, 0, 3200, 3200, 200), vertex(10, 10, 3200, 0, 200),
            vertex(0, 10, 0, 0, 0)};
}

}  // namespace

TEST(Quads, ClippingCutsPlaceAndPictureAlike) {
    struct Case {
        const char* name;
        Rect inside;
        bool left;
        Rect place;
        // The picture's upper left and lower right corner after the cut. Cutting at x = 4 and y =
        // 7 gives U = 0.4 * 3200 = 1280, V = 3200 - 0.7 * 3200 = 960 and red 0.4 * 200 = 80.
        std::uint16_t u0, v0, u1, v1;
        std::uint8_t redLeft, redRight;
    };
    const Case cases[] = {
        {"wholly inside", {{-1, -1}, {11, 11}}, true, {{0, 0}, {10, 10}}, 0, 0, 3200, 3200, 0, 200},
        {"cut on the left and above", {{4, -5}, {20, 7}}, true, {{4, 0}, {10, 7}}, 1280, 960, 3200, 3200, 80, 200},
        {"a hole in the middle", {{2, 2}, {3, 3}}, true, {{2, 2}, {3, 3}}, 640, 2240, 960, 2560, 40, 60},
        {"beside it", {{10, 0}, {20, 10}}, false, {}, 0, 0, 0, 0, 0, 0},
    };
    for (const Case& c : cases) {
        std::vector<Quad> quads{Sample()};
        ClipFrom(quads, 0, c.inside);
        // Stops the test on a wrong count, so that quads[0] below exists.
        ASSERT_EQ(quads.size(), c.left ? 1 : 0) << c.name;
        if (!c.left) continue;
        const auto& [a, b, top, d] = quads[0].Corners;
        EXPECT_EQ((Rect{a.Place, top.Place}), c.place) << c.name;
        EXPECT_EQ(std::tuple(a.U, top.V, top.U, a.V), std::tuple(c.u0, c.v0, c.u1, c.v1)) << c.name;
        EXPECT_EQ(std::tuple(a.Tint.R, b.Tint.R, d.Tint.R), std::tuple(c.redLeft, c.redRight, c.redLeft)) << c.name;
    }
}

TEST(Quads, ATurnedOneIsCutAtTheSameEdges) {
    struct Case {
        float degrees;
        Rect inside;
        // The square is centred on the origin. Turned by 45 degrees, its tips reach 7.07, so a box
        // to 5 cuts four tips of 2.07 squared each: 100 - 17.16 = 82.84.
        float area;
    };
    const Case cases[] = {
        {180, {{-5, -5}, {5, 0}}, 50},    {180, {{-5, 5}, {5, 9}}, 0},   {45, {{0, -9}, {9, 9}}, 50},
        {45, {{-5, -5}, {5, 5}}, 82.84f}, {45, {{-9, -9}, {9, 9}}, 100}, {30, {{-9, -9}, {9, 0}}, 50},
    };
    for (const Case& c : cases) {
        std::vector<Quad> quads{Sample(), Sample()};
        Place(quads, Affine::Placed({}, c.degrees, {1, 1}) * Affine::Placed({-5, -5}));
        ClipFrom(quads, 1, c.inside);
        float area = 0;
        // The first quad lies before the index given to ClipFrom and is left out. The signed sum
        // also requires the pieces to stay counter-clockwise, since others would subtract.
        for (const Quad& quad : std::span(quads).subspan(1)) {
            for (std::size_t i = 0; i < 4; ++i) {
                const Vec2 a = quad.Corners[i].Place, b = quad.Corners[(i + 1) % 4].Place;
                area += (a.X * b.Y - b.X * a.Y) / 2;
            }
        }
        EXPECT_NEAR(area, c.area, 0.01f) << c.degrees;
    }
}

TEST(Quads, ATwistedOneIsCutToo) {
    // As in a sharp turn of a trail: its sides cross each other and all edges of the list.
    Quad twisted = Sample();
    constexpr Vec2 Places[] = {{-3, 13}, {11, -1}, {-4, 8}, {11, 1}};
    for (int i = 0; i < 4; ++i) twisted.Corners[i].Place = Places[i];
    std::vector<Quad> quads{twisted};
    ClipFrom(quads, 0, {{0, 0}, {10, 10}});
    // Some piece must reach each edge and none may pass it. The first side, for instance, meets
    // the left edge at (0, 10).
    EXPECT_EQ(BoundsOf(quads), (Rect{{0, 0}, {10, 10}}));
}
