/*
 * Drives one animator through facts, a trigger, direct plays, switching off and a nested state, in
 * steps of a quarter second. The log watch gathers the errors of building it, and told gathers its
 * signals in the order they come, with a slash before each ended state. Each part goes on from the
 * place and scale that the one before left.
 */
#include "engine/scene/animator.h"

#include <gtest/gtest.h>

#include "base/core/clock.h"
#include "base/core/log.h"
#include "base/records/problems.h"
#include "engine/draw/pages.h"
#include "engine/draw/picture.h"
#include "engine/scene/objects.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/stage.h"
#include "engine/scene/templates.h"

namespace {

// Two tracks cannot be bound: Present plays Collect, which stands after it, and Collect animates a
// Lid that is no child. Each is left out with an error while the rest of its state still plays.
constexpr const char* Compass = R"({
    "Components": {"Animator": {
        "States": [
            {"Name": "Idle"},
            {"Name": "Pulse", "End": "PingPong", "Tracks": [
                {"Part": "Needle", "Shows": "Scale", "From": [1], "To": [3], "Duration": 1},
                {"Shows": "Event", "Event": "up", "BackwardEvent": "down", "Delay": 0.5}]},
            {"Name": "Spin", "Tracks": [
                {"Part": "Needle", "Shows": "UprightAngle", "From": [0], "To": [360], "Duration": 1}]},
            {"Name": "Present", "Tracks": [
                {"Shows": "State", "Event": "Spin", "Delay": 0.5},
                {"Shows": "State", "Event": "Collect"}]},
            {"Name": "Collect", "Tracks": [
                {"Shows": "Place", "From": [0, 0], "To": [4, 2], "Duration": 0.5},
                {"Part": "Needle", "Shows": "Alpha", "From": [1], "To": [0], "Duration": 0.5},
                {"Shows": "Event", "Event": "gone", "Delay": 0.5},
                {"Part": "Lid", "Shows": "Angle", "From": [0], "To": [90], "Duration": 0.5}]}],
        "Rules": [{"When": "pulsing", "Plays": "Pulse"}, {"When": "pulsing", "Is": false, "Plays": "Idle"},
                  {"When": "found", "Plays": "Collect"}]}},
    "Children": [{"Name": "Needle", "Components": {"SpriteView": {}}}]})";

TEST(Animator, PlaysTheStateThatFactsAndMomentsChoose) {
    Clock clock;
    Tweens tweens{clock};
    const Provide<Tweens> tweensHere{tweens};
    Lifecycle lifecycle;
    const Provide<Lifecycle> lifecycleHere{lifecycle};
    Pages pages;
    Pictures pictures{pages, "/tmp"};
    const Provide<Pictures> picturesHere{pictures};
    Stage stage;
    const Provide<Stage> stageHere{stage};
    Objects objects;
    const Provide<Objects> objectsHere{objects};
    Templates templates;
    Problems problems;
    templates.Add("Compass", Compass, "Compass.json", problems);
    ASSERT_EQ(problems.Text(), "");

    std::vector<std::string> errors;
    const LogWatch watch([&](const LogLine& line) { errors.emplace_back(line.Text); });
    Object& compass = templates.Make("Compass");
    // Both errors come while the object is made, before either state has played, because all
    // motions are built together.
    EXPECT_EQ(errors,
              (std::vector<std::string>{"Compass (Animator): there is no state 'Collect' before the one that plays it",
                                        "Compass (Animator): there is nothing at 'Lid'"}));

    Animator& animator = *compass.Get<Animator>();
    const Object& needle = *compass.Find("Needle");
    std::string told;
    animator.Happened.Connect(animator.Life, [&](std::string_view event) { told += event; });
    animator.Ended.Connect(animator.Life, [&](std::string_view state) {
        told += "/";
        told += state;
    });
    const auto frame = [&] {
        clock.Advance(0.25);
        tweens.Step(Tweens::Phase::Normal);
        tweens.Step(Tweens::Phase::Late);
    };

    EXPECT_EQ(animator.State(), "Idle");
    animator.Set("pulsing", true);
    frame();
    // A quarter of the way from 1 to 3 is 1.5, and the single number counts for both axes.
    EXPECT_EQ(needle.LocalScale(), Vec3(1.5f, 1.5f, 1));
    animator.Set("pulsing", true);  // is so already
    compass.SetActive(false);
    frame();
    compass.SetActive(true);
    frame();
    EXPECT_EQ(needle.LocalScale(), Vec3(2, 2, 1)) << "stood still while it was off, and goes on";
    // These bring the motion to 1.75 seconds: out to 1 with "up" at 0.5, then back past 0.5 with
    // "down", and short of the second end at 2.
    for (int i = 0; i < 5; ++i) frame();
    EXPECT_EQ(told, "up/Pulsedown");
    animator.Set("pulsing", false);
    EXPECT_EQ(animator.State(), "Idle");

    told.clear();
    animator.SetSpeed(2);
    animator.Trigger("found");
    // At double speed one frame covers the whole half second of Collect; the second adds no
    // further signal.
    frame();
    frame();
    EXPECT_EQ(compass.LocalPosition(), Vec3(4, 2, 0));
    EXPECT_EQ(needle.Get<SpriteView>()->Shown().Tint.A, 0);
    EXPECT_EQ(told, "gone/Collect");

    animator.Play("Collect", 0.5f);
    // Half of 0.5 seconds, shown by Play itself without a frame.
    EXPECT_EQ(compass.LocalPosition(), Vec3(2, 1, 0));
    animator.ShowStart();
    frame();
    EXPECT_EQ(compass.LocalPosition(), Vec3());

    animator.SetSpeed(1);
    animator.Play("Present");
    // Four frames make 1 second: 0.5 of delay, then half of Spin's turn.
    for (int i = 0; i < 4; ++i) frame();
    EXPECT_NEAR(needle.World().A, -needle.LocalScale().X, 0.001f) << "half a turn shows its back";
    // The handlers above refer to told, which goes out of scope before objects does.
    objects.Clear();
}

}  // namespace
