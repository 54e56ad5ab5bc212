/*
 * Drives animations through a test world in fixed frames or by seeking, and compares the values
 * they set, the callbacks they make and the time they stop at. The fixture's one track ends before
 * its animation does, so the end of a track and the end of a pass can be told apart. Signals and
 * callbacks each add a letter to one string, which shows both what ran and in which order.
 */
#include "engine/tween/animation.h"

#include "base/core/log.h"
#include "base/geometry/bezier_spline.h"
#include "engine/tween/test_world.h"

#include <gtest/gtest.h>

#include <optional>

namespace {

using enum LoopType;

// A quarter of a second is a frame. Alpha goes from 0 to 8 within half a second, after a quarter.
struct AnimationTest : testing::Test {
    // Members are destroyed in reverse, so the animation goes first and the world outlives both it
    // and the thing.
    TweenWorld world;
    Thing thing;
    TweenAnimation animation{{.Duration = 1}};

    AnimationTest() {
        animation.Add<Alpha>({.Name = "a", .Delay = 0.25f, .Duration = 0.5f}, thing, 0, 8);
        animation.PlayedForward.Connect(world.Map, world.Tells("f"));
        animation.PlayedBackward.Connect(world.Map, world.Tells("b"));
    }
    std::vector<float> Alphas(int frames) {
        std::vector<float> alphas;
        while (frames-- > 0) {
            world.Frame(0.25);
            alphas.push_back(thing.Alpha);
        }
        return alphas;
    }
};

// The looping cases last 0.9 seconds, which is no multiple of a frame, so they show the overshoot
// being carried on. In "again", the fourth frame reaches 1.0 and wraps to 0.1; the fifth stands at
// 0.35, a fifth of the way through the track, hence 1.6.
TEST_F(AnimationTest, PlaysPassAfterPass) {
    const struct {
        const char* name;
        AnimationSettings settings;
        bool backward;
        std::vector<float> alphas;
        const char* told;
        float time;
    } cases[] = {
        {"once", {.Duration = 1}, false, {0, 4, 8, 8, 8, 8}, "fd", 1},
        {"once backward", {.Duration = 1}, true, {8, 4, 0, 0, 0, 0}, "bd", 0},
        {"as long as its last track", {}, false, {0, 4, 8, 8, 8, 8}, "fd", 0.75f},
        {"twice as fast", {.Duration = 1, .Speed = 2}, false, {4, 8, 8, 8}, "fd", 1},
        {"again", {.Duration = 0.9f, .End = Loop}, false, {0, 4, 8, 0, 1.6f, 5.6f}, "fd", 0.6f},
        {"again backward", {.Duration = 0.9f, .End = Loop}, true, {6.4f, 2.4f, 0, 8, 4.8f}, "bd", 0.55f},
        {"to and fro", {.Duration = 0.9f, .End = PingPong}, false, {0, 4, 8, 8, 4.8f, 0.8f, 0, 0, 3.2f}, "fdb", 0.45f},
    };
    for (const auto& c : cases) {
        animation.Settings = c.settings;
        world.Told.clear();
        c.backward ? animation.PlayBackward(world.Tells("d")) : animation.Play(world.Tells("d"));
        const std::vector<float> alphas = Alphas(static_cast<int>(c.alphas.size()));
        for (std::size_t i = 0; i < alphas.size(); ++i) EXPECT_NEAR(alphas[i], c.alphas[i], 1e-4) << c.name << " " << i;
        EXPECT_EQ(world.Told, c.told) << c.name;
        EXPECT_NEAR(animation.Time(), c.time, 1e-5) << c.name;
        EXPECT_EQ(animation.IsPlaying(), c.settings.End != None) << c.name;
        // Stops the looping cases, which would otherwise still be playing when the next case
        // changes the settings.
        animation.Pause();
    }
}

TEST_F(AnimationTest, ShowsItsStartOrEndAtOnce) {
    animation.ShowEnd();
    EXPECT_EQ(thing.Alpha, 8);
    EXPECT_TRUE(animation.IsAtEnd());
    animation.ShowStart();
    EXPECT_EQ(thing.Alpha, 0);
    EXPECT_TRUE(animation.IsAtStart());
    EXPECT_EQ(world.Told, "");
}

TEST_F(AnimationTest, TracksShowOnlyTheirPartOfTheLine) {
    std::vector<float> shown;
    const auto show = [&](float way) { shown.push_back(way); };
    TweenAnimation line;
    // The track spans 1 to 2 and each repeat takes half a second, so 1.75 is halfway through the
    // second one. At 1.5 the first repeat shows its end, 1, and not the 0 of the second.
    line.Add({.Name = "a", .Delay = 1, .Duration = 1, .Repeats = 2}, show);
    const struct {
        const char* name;
        float from, to;
        std::vector<float> shown;
    } cases[] = {
        {"before it", 0, 0.5f, {}},
        {"crossing it all", 0.5f, 3, {1}},
        {"behind it", 3, 2.5f, {}},
        {"back across it", 2.5f, 0.5f, {0}},
        {"the second repeat", 0.5f, 1.75f, {0.5f}},
        {"the end of the first", 0.5f, 1.5f, {1}},
    };
    for (const auto& c : cases) {
        line.GoTo(c.from);
        shown.clear();
        line.GoTo(c.to);
        EXPECT_EQ(shown, c.shown) << c.name;
    }
}

// The tracks span 0.5 to 1.5, 1.7 to 2.7, and 2.7 alone. Play writes the start values in reverse
// order of ending, so the 1 of the first track remains. The last two end together, and the one
// added later wins, which gives 6.
TEST_F(AnimationTest, TracksFollowEachOtherAndTheFirstSaysHowItBegins) {
    TweenAnimation line;
    line.Add<Alpha>({.Name = "a", .Delay = 0.5f, .Duration = 1}, thing, 1, 2);
    line.Add<Alpha>({.Name = "b", .Follows = "a", .Delay = 0.2f, .Duration = 1}, thing, 3, 4);
    line.Add<Alpha>({.Follows = "b", .Duration = 0}, thing, 5, 6);
    EXPECT_FLOAT_EQ(line.Duration(), 2.7f);
    line.Play();
    EXPECT_EQ(thing.Alpha, 1);
    line.ShowEnd();
    EXPECT_EQ(thing.Alpha, 6);

    std::vector<std::string> errors;
    const LogWatch watch([&](const LogLine& error) { errors.emplace_back(error.Text); });
    line.Add({.Name = "c", .Follows = "d"}, [](float) {});
    EXPECT_EQ(errors, std::vector<std::string>{"track 'c' follows 'd', which does not stand before it"});
}

TEST_F(AnimationTest, CallsOnceWhenThePlayHeadPasses) {
    animation.AddCall({.Delay = 0}, world.Tells("0"));
    animation.AddCall({.Delay = 0.5f}, world.Tells(">"), world.Tells("<"));
    animation.AddCall({.Delay = 1}, world.Tells("1"));
    animation.Settings.End = PingPong;
    animation.Play();
    // The fifth frame ends the first pass and is already on its way back at 0.75. The ninth turns
    // round at 0, and the tenth reaches 0.5 once more.
    Alphas(10);  // the head stands on 0.5 at the end of a frame, and goes on from there
    EXPECT_EQ(world.Told, "0>1f<b0>");
}

TEST_F(AnimationTest, PlaysAChildAsOneOfItsTracks) {
    TweenAnimation parent;
    animation.Settings.Speed = 2;
    parent.AddChild({.Delay = 0.25f}, animation);
    // The child lasts 1 second at speed 2, so it takes 0.5 after the delay of 0.25.
    EXPECT_EQ(parent.Duration(), 0.75f);
    parent.Play();
    const std::vector<float> alphas = Alphas(3);
    EXPECT_EQ(alphas, (std::vector<float>{0, 4, 8}));
    EXPECT_FALSE(animation.IsPlaying());
}

TEST_F(AnimationTest, FollowsGradientsAndPaths) {
    TweenAnimation line;
    line.Add<Tint>({.Duration = 1}, thing, Gradient{{{0, {0, 0, 0, 1}}, {0.5f, {1, 0, 0, 1}}}});
    line.GoTo(0.25f);
    EXPECT_EQ(thing.Tint, (Color{0.5f, 0, 0, 1}));

    TweenAnimation flight;
    // The doubled control points make a straight line of length 50 that a plain Bezier parameter
    // would run unevenly: 0.2 would give about (3.1, 4.2). By length it is 10 units along, at (6,
    // 8).
    flight.Add<Place>({.Duration = 1}, thing, BezierSpline({{0, 0}, {0, 0}, {30, 40}, {30, 40}}));
    flight.GoTo(0.2f);
    EXPECT_LT(Distance(thing.Place, {6, 8}), 0.01f) << "at an even speed";
}

TEST_F(AnimationTest, CallbacksMayPlayItAnewOrPauseIt) {
    int plays = 0;
    std::function<void()> again = [&] {
        if (++plays < 3) animation.Play(again);
    };
    animation.Play(again);
    // A pass takes five frames, as the fourth only lands on the end, so three passes fit into 20.
    Alphas(20);
    EXPECT_EQ(plays, 3);
    EXPECT_TRUE(animation.IsAtEnd());

    animation.Settings.End = Loop;
    // Pausing does not count as a newer command, so EndPass still wraps the head to 0.25 before it
    // stands still. Two frames after Resume it is at 0.75, where alpha is 8.
    animation.Play([&] { animation.Pause(); });
    Alphas(20);
    EXPECT_FALSE(animation.IsPlaying());
    animation.Resume();
    Alphas(2);
    EXPECT_EQ(thing.Alpha, 8);
}

TEST_F(AnimationTest, WaitsStandsStillAndEndsWithItsTargets) {
    animation.Play();
    animation.Wait(0.3f);
    EXPECT_EQ(Alphas(4), (std::vector<float>{0, 0, 0, 4}));
    world.Time.SetScale(0);
    EXPECT_EQ(Alphas(1), (std::vector<float>{4}));
    animation.Settings.IgnoresTimeScale = true;
    thing.Life.End();
    // The head moves on to exactly 1 without its target. The pass would end only with a further
    // frame, so nothing has been told yet.
    EXPECT_EQ(Alphas(2), (std::vector<float>{4, 4}));
    EXPECT_EQ(world.Told, "");
}

}  // namespace
