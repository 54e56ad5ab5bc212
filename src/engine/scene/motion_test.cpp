/*
 * Checks the motions from three sides. Each kind's pose is compared with reference numbers at a
 * fixed time, poses between the samples of ReachOf must stay inside its box, and LivingThing must
 * hide a sprite whose alpha it controls when it is switched off. The first two tests call plain
 * functions, while the last needs a world with objects and components.
 */
#include "engine/scene/motion.h"

#include <gtest/gtest.h>

#include "base/core/enums.h"
#include "engine/scene/living_thing.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/test_world.h"

namespace {

// The drawing tools show the same motions; these are their numbers after 1.3 seconds, with y down.
TEST(MotionTest, MovesAsItWasDrawn) {
    using enum MotionKind;
    struct Case {
        Motion motion;
        // In the order A, B, C, D, X, Y, in drawing units with y down.
        float matrix[6];
        // This and the next default equal those of Posture, so only cases that change them name
        // them.
        float seen = 1;
        bool near = true;
    };
    PathText loop;
    // The trailing S has no coordinates, so reading must fail. The next call overwrites what this
    // one left in the path.
    ASSERT_FALSE(FromText("M0 0C20-30 80-30 100 0S", loop));
    ASSERT_TRUE(FromText("M0 0C20-30 80-30 100 0C80 30 20 30 0 0Z", loop));
    // In the first case, 1.3 / 4 + 0.1 is 0.425 turns, and 4 * sin(153 degrees) is a lean of 1.816
    // degrees. Its tangent is 0.0317, which times the pivot's -20 gives the shift of -0.6341.
    const Case cases[] = {
        {{.Kind = Sway, .Amount = {4}, .Period = 4, .Phase = 0.1f, .Pivot = {0, -20}},
         {1, 0, -0.0317f, 1, -0.6341f, 0}},
        {{.Kind = Wave, .Amount = {32}, .Period = 6, .Phase = 0.05f, .Pivot = {-6, -28}},
         {1, 0, -0.1954f, 1, -5.4709f, 0}},
        {{.Kind = Flutter, .Amount = {14}, .Period = 1.3f, .Phase = 0.97f, .Pivot = {3, -278}},
         {1, -0.0458f, 0, 1, 0, 0.1375f}},
        {{.Kind = Spin, .Period = 50, .Phase = 0.7f, .Pivot = {2, -226}},
         {-0.1502f, -0.9887f, 0.9887f, -0.1502f, 225.7357f, -257.9737f}},
        {{.Kind = Bob, .Amount = {7}, .Period = 3, .Pivot = {0, -6}}, {1, 0, 0.0559f, 1, 0.3352f, -2.8472f}},
        {{.Kind = Drift, .Amount = {-14, 2}, .Period = 16, .Phase = 0.2f, .Pivot = {3, 0}, .FacesForwards = true},
         {-0.9755f, 0, 0, 1, -7.8046f, -0.7654f}},
        {{.Kind = Ride, .Period = 50, .Phase = 0.7f, .Pivot = {0, -226}, .From = {145, -180}},
         {1, 0, 0, 1, -121.3047f, -196.2649f},
         1,
         false},
        {{.Kind = Ride,
          .Amount = {3},
          .Period = 9,
          .Pivot = {0, -40},
          .From = {30, -30},
          .FacesForwards = true,
          .Flat = 0.3f,
          .Grow = 0.01f,
          .Lean = 0.004f},
         {1.0295f, 0, -0.1512f, 1.0295f, -43.2189f, 2.2043f}},
        {{.Kind = Rise, .Amount = {54}, .Period = 6, .Phase = 0.43f, .Place = {52.8f, -228, 1.2f}, .Grow = 1.6f},
         {2.4416f, 0, 0, 2.4416f, 45.0577f, -269.904f},
         0.627f},
        {{.Kind = Blink, .Amount = {0.8f}, .Period = 5.7f, .Phase = 0.1f, .Place = {1, 2, 0.5f}},
         {0.5f, 0, 0, 0.5f, 1, 2},
         0.7057f},
        {{.Kind = Follow, .Period = 10, .Phase = 0.1f, .From = {4, 8}, .FacesForwards = true, .Path = loop},
         {-1, 0, 0, 1, 41.4416f, -30.3699f}},
    };
    for (const Case& c : cases) {
        const Posture pose = PostureOf(c.motion, 1.3);
        const Affine& m = pose.Moved;
        // Undoes the conversion at the end of PostureOf, so that the numbers compare directly with
        // the drawing's.
        const float drawn[] = {m.A, -m.B, -m.C, m.D, m.X * 100, -m.Y * 100};
        for (int i = 0; i < 6; ++i) {
            EXPECT_NEAR(drawn[i], c.matrix[i], 1e-3) << NameOf(c.motion.Kind) << ", number " << i;
        }
        EXPECT_NEAR(pose.Alpha, c.seen, 1e-3) << NameOf(c.motion.Kind);
        EXPECT_EQ(pose.IsInFront, c.near) << NameOf(c.motion.Kind);
    }
}

// Things whose reach no camera sees are left alone, so none may ever leave it.
TEST(MotionTest, StaysWithinItsReach) {
    const Rect drawn{{-0.3f, 0}, {0.4f, 1.2f}};
    // Runs over the enum's values, so that a new kind is tested without a change here.
    for (const auto& [number, name] : ValuesOf<MotionKind>()) {
        const Motion motion{.Kind = static_cast<MotionKind>(number),
                            .Amount = {30, 12},
                            .Period = 7,
                            .Phase = 0.3f,
                            .Pivot = {5, -60},
                            .From = {80, -20},
                            .Place = {10, -20, 1.5f},
                            .FacesForwards = true,
                            .Flat = 0.5f,
                            .Grow = 0.004f};
        const Rect reach = ReachOf(motion, drawn);
        for (int i = 0; i < 1000; ++i) {
            // The steps cover about 37 seconds, more than five periods. ReachOf samples every 7 /
            // 64, about 0.109 seconds, so most of these poses fall between its samples and rely on
            // its margin.
            const Rect now = PostureOf(motion, i * 0.0371).Moved.Around(drawn);
            ASSERT_TRUE(reach.Contains(now.Min) && reach.Contains(now.Max)) << name;
        }
    }
}

// On a map that stands still they would hide what is behind them.
TEST(MotionTest, LightAndSmokeAreUnseenWhileSwitchedOff) {
    // Declared before the world and so destroyed after it, because LivingThing looks it up when it
    // is switched on or off.
    Provided<LivingThings> things;
    TestWorld world;
    for (const auto& [kind, alpha] : {std::pair{MotionKind::Blink, 0}, {MotionKind::Rise, 0}, {MotionKind::Sway, 1}}) {
        Object& thing = world.TheObjects.New("thing");
        const SpriteView& sprite = thing.Add<SpriteView>();
        // No Step runs in between, so a zero alpha can only come from OnDisabled. Sway does not
        // control the alpha and must leave it at 1.
        thing.Add<LivingThing>(Motion{.Kind = kind}).SetEnabled(false);
        EXPECT_EQ(sprite.Shown().Tint.A, alpha) << NameOf(kind);
    }
}

}  // namespace
