/*
 * Pins down how drawing text becomes geometry and how a spline behaves once it is read. The same
 * "d" syntax goes through two readers: ReadSvgPath flattens it to points with y negated and throws
 * on malformed text, while ReadPath keeps the curves, leaves y as written and returns nullopt. The
 * last test edits one spline step by step, so its expectations depend on the calls before them.
 */
#include "base/geometry/svg.h"

#include <gtest/gtest.h>

#include "base/core/error.h"

namespace {

TEST(Svg, PathsBecomePoints) {
    // In M1-2L3-4 the minus alone starts a new number. A path that comes back to its start loses
    // its first point, yet does not count as closed without a Z. The relative l is skipped, so L2
    // 0 follows the start directly.
    const struct {
        const char* d;
        std::vector<Vec2> points;
        bool isClosed = false;
    } cases[] = {
        {"M10,20 L30,40 Z", {{10, -20}, {30, -40}}, true},
        {"M0 0 V 4 V 8 H 3", {{0, 0}, {0, -8}, {3, -8}}},  // only the last of several V counts
        {"M1-2L3-4", {{1, 2}, {3, 4}}},
        {"M0,0 L10,0 L0,0", {{10, 0}, {0, 0}}},  // ends where it began
        {"M0 0 l5 5 L2 0", {{0, 0}, {2, 0}}},
    };
    for (const auto& c : cases) {
        const SvgPath path = ReadSvgPath(c.d);
        EXPECT_EQ(path.Points, c.points) << c.d;
        EXPECT_EQ(path.IsClosed, c.isClosed) << c.d;
    }
    // Two units with ten points each; the first repeats where the curve begins.
    EXPECT_EQ(ReadSvgPath("M0 0C0.5 0 1.5 0 2 0", 10).Points.size(), 20u);
    // A length of 0.1 at ten points per unit comes to a single point, yet three are expected:
    // short curves keep a minimum.
    EXPECT_EQ(ReadSvgPath("M0 0C0.03 0 0.07 0 0.1 0", 10).Points.size(), 3u);
    for (const char* broken : {"", "H3", "C1 2 3 4 5 6", "M1", "12 M0 0", "M0 x"}) {
        EXPECT_THROW(ReadSvgPath(broken), ArgumentError) << broken;
    }
}

TEST(Svg, DrawingsBecomeShapes) {
    constexpr const char* Plan = R"svg(<?xml version="1.0"?><!-- a plan -->
        <svg width="100%" height="50" xmlns="http://www.w3.org/2000/svg">
          <clipPath><rect width="9" height="9"/><path d="M0 0L1 1"/></clipPath>
          <g><rect id="pier" x="1" y="2" width="3" height="4" transform="rotate(-12.5 4 4)"
                   style="fill:#FF0000;stroke:none"/></g>
          <circle cx="5" cy="6" r="7" fill="rgba(0,0,0,0.5)" stroke="#0F0"/>
          <ellipse cx="1" cy="1" rx="2" ry="3" fill="none"/>
        </svg>)svg";
    const SvgData drawing = ReadSvg(Plan, 1, 2);
    EXPECT_EQ(drawing.Width, 100);
    EXPECT_EQ(drawing.Height, 50);
    // The path inside the clipPath is read, but the rect beside it is not, so the first rect is
    // the one in the group.
    ASSERT_EQ(drawing.Paths.size(), 1u);
    ASSERT_EQ(drawing.Rects.size(), 1u);
    const SvgRect& pier = drawing.Rects[0];
    EXPECT_EQ(pier.Id, "pier");
    // Scaled by 2 and flipped, (1, 2) becomes (2, -4), while the size below stays as written.
    EXPECT_EQ(pier.Position, (Vec2{2, -4}));
    EXPECT_EQ(pier.Size, (Vec2{3, 4}));
    EXPECT_EQ(pier.Rotation, -12.5f);
    EXPECT_TRUE(pier.HasFill);
    EXPECT_FALSE(pier.HasStroke);
    EXPECT_EQ(pier.Fill, Color::FromHex(0xFF0000FF));
    const SvgEllipse& circle = drawing.Circles.at(0);
    // Alpha goes through eight bits: 0.5 * 255 is 127.5, which becomes 128.
    EXPECT_EQ(circle.Fill.A, 128 / 255.0f);
    EXPECT_EQ(circle.Stroke, Color::FromHex(0x00FF00FF));
    // The drawing gives no stroke width, so a stroked shape gets 1 rather than the field's own
    // default of 0.
    EXPECT_EQ(circle.StrokeWidth, 1);
    EXPECT_FALSE(drawing.Ellipses.at(0).HasFill);
    EXPECT_EQ(drawing.Ellipses.at(0).Radius, (Vec2{2, 3}));

    EXPECT_THROW(ReadSvg("<svg width='1' height='1'><circle cx='1' cy='1'/></svg>"), ArgumentError);
    EXPECT_THROW(ReadSvg("<svg width='1'"), ArgumentError);
    // At one point per unit this curve would need 900 million points, so the count must be capped.
    EXPECT_LE(ReadSvgPath("M0 0C0 0 0 0 900000000 0").Points.size(), 100'000u);
}

TEST(BezierSpline, IsFollowedAtAnEvenSpeed) {
    const BezierSpline path = *ReadPath("M0 0L4 0L4 6");
    // The legs are 4 and 6 long, so a way of 0.5 is 5 units: the whole first leg and 1 unit of the
    // second. Just past 1 still means the end, but 1.25 wraps round to 0.25.
    const struct {
        float way;
        Vec2 at, ahead;
    } cases[] = {{0, {0, 0}, {1, 0}},          {0.25f, {2.5f, 0}, {1, 0}}, {0.5f, {4, 1}, {0, 1}}, {1, {4, 6}, {0, 1}},
                 {1.0000001f, {4, 6}, {0, 1}}, {1.25f, {2.5f, 0}, {1, 0}}, {-1, {0, 0}, {1, 0}}};
    for (const auto& c : cases) {
        EXPECT_LT(Distance(path.At(c.way), c.at), 1e-3) << c.way;
        EXPECT_LT(Distance(path.DirectionAt(c.way), c.ahead), 1e-3) << c.way;
    }
    // However uneven its handles are.
    const BezierSpline bent = *ReadPath("M0 0C1 60 2 60 100 0C120-10 130-90 0 0Z");
    for (int i = 0; i < 50; ++i) {
        const float way = static_cast<float>(i) / 50;
        EXPECT_NEAR(Distance(bent.At(way), bent.At(way + 0.001f)), bent.Length() * 0.001f, 0.02f) << way;
    }
    // Stricter than ReadSvgPath: a relative command or a second M rejects the whole text instead
    // of being skipped.
    for (const char* none : {"", "M0 0", "L1 1", "M0 0l5 5", "M0 0L1 1M2 2L3 3", "M0 0C1 1 2 2"}) {
        EXPECT_FALSE(ReadPath(none)) << none;
    }
}

TEST(BezierSpline, HandlesFollowTheirJoint) {
    BezierSpline path({{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}, {5, 0}, {6, 0}});
    path.MovePoint(3, {3, 1});
    EXPECT_EQ(path.Points()[2], (Vec2{2, 1}));
    EXPECT_EQ(path.Points()[4], (Vec2{4, 1}));
    path.SetJoint(3, BezierControlPointMode::Mirrored);
    path.MovePoint(4, {3, 3});
    EXPECT_EQ(path.Points()[2], (Vec2{3, -1}));
    path.SetJoint(3, BezierControlPointMode::Aligned);
    // The handle now lies 1 to the left of the joint at (3, 1). Its partner turns to point right
    // but keeps its own distance of 2, which gives (5, 1).
    path.MovePoint(2, {2, 1});
    EXPECT_EQ(path.Points()[4], (Vec2{5, 1})) << "as far away as it was";

    const float open = path.Length();
    path.SetLoops(true);
    EXPECT_EQ(path.CurveCount(), 3);
    EXPECT_EQ(path.At(1), path.At(0));
    EXPECT_NEAR(path.Length(), open + 6, 1e-3);
    path.MovePoint(0, {0, 5});
    EXPECT_EQ(path.Points().back(), (Vec2{0, 5}));
    // Put back first, because the open length can only match again with the start where it was.
    path.MovePoint(0, {0, 0});
    path.SetLoops(false);
    EXPECT_NEAR(path.Length(), open, 1e-3);
    // Two removals from two curves leave one: the last curve stays.
    path.RemoveCurve(1);
    path.RemoveCurve(0);
    EXPECT_EQ(path.CurveCount(), 1);
}

}  // namespace
