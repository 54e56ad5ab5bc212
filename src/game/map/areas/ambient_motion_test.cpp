/*
 * Builds a toy from a template and checks where its animation stands at the start and a moment
 * later, once with toy motion allowed and once with it disabled.
 */
#include "game/map/areas/ambient_motion.h"

#include "app/config/test_config.h"
#include "app/startup/registry.h"
#include "base/records/problems.h"
#include "engine/scene/templates.h"
#include "engine/scene/test_world.h"
#include "engine/tween/tween.h"
#include "game/map/areas/areas_config.h"
#include "game/model/progression/test_worlds.h"

class AmbientMotionTest : public TestWorlds {
protected:
    Tweens tweens{clock};
    Provide<Tweens> tweensHere{tweens};
    TestWorld world;
};

TEST_F(AmbientMotionTest, AnimationsBeginAnywhereAndToysMayStandStill) {
    TestConfig<AreasConfig> areasConfig;
    Templates templates;
    Registry registry({.Things = &templates});
    AddAmbientMotions(registry);
    Problems problems;
    // Equal minimum and maximum values leave the random draws a single outcome.
    templates.Add("Toy", R"({
        "Components": {
            "ToyMapMovingObjectDisabler": {},
            "RandomAnimOffset": {"MinOffset": 0.25, "MaxOffset": 0.25},
            "RandomAnimSpeed": {"MinSpeed": 2, "MaxSpeed": 2},
            "Animator": {"States": [{"Name": "Roll", "Tracks": [
                {"Shows": "X", "From": [0], "To": [8], "Duration": 4}]}]}},
        "Children": [{"Name": "Flag", "Active": false, "Components": {"RandomRotation": {}}}]})",
                  "toy.json", problems);
    ASSERT_EQ(problems.Text(), "");

    for (const bool standsStill : {false, true}) {
        areasConfig.AreAnimatedObjectDisabledOnToyMap = standsStill;
        // Made anew in each round, because the configuration is read when the components start.
        Object& toy = templates.Make("Toy");
        world.TheLifecycle.RunStarts();
        // A quarter of the way from 0 to 8 is 2, whether or not the toy may move.
        EXPECT_EQ(toy.LocalPosition().X, 2);
        clock.Advance(0.25);
        tweens.Step(Tweens::Phase::Normal);
        tweens.Step(Tweens::Phase::Late);
        // At double speed, 0.25 seconds play 0.5 of the 4 seconds, which adds 1.
        EXPECT_EQ(toy.LocalPosition().X, standsStill ? 2 : 3);
        // The flag is inactive, so this also covers descendants that are switched off.
        EXPECT_EQ(toy.Find("Flag")->Get<RandomRotation>()->Enabled(), !standsStill);
    }
}
