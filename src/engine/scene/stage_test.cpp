/*
 * Runs whole frames on a small world and checks that culling and hit tests reflect each change at
 * the next Cull. This matters because Cull skips its work when it believes that nothing has
 * changed.
 */
#include "engine/scene/stage.h"

#include <gtest/gtest.h>

#include "base/core/clock.h"
#include "base/math/random.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"
#include "engine/scene/ground_view.h"
#include "engine/scene/particle_view.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/test_world.h"

namespace {

// The screen shows 10.8 x 19.2 units of the world about its origin.
TEST(StageTest, EveryChangeIsSeenInTheNextFrame) {
    TestWorld world;
    Stage& stage = world.TheStage;
    Objects& objects = world.TheObjects;

    Camera& camera = objects.New("camera").Add<Camera>();
    camera.ObjectLayers = OnlyLayer(ObjectLayer::Default);
    Object& parent = objects.New("parent");
    Object& thing = parent.NewChild("thing");
    SpriteView& sprite = thing.Add<SpriteView>();
    sprite.Change().Picture = world.ThePictures.White();
    Collider& collider = thing.Add<CircleCollider>(1.0f);
    // Lets one expected flag serve both checks below: the collider must be hit exactly when the
    // sprite is visible.
    collider.OnlyWhileSeen = true;

    struct Case {
        const char* name;
        std::function<void()> change;
        bool seen;
    };
    // Each case starts from the state that the previous one left, so their order matters. The view
    // reaches 5.4 units to each side, so a parent at x = 20 is out of sight until the camera moves
    // there too. A bend of 30 upwards exceeds the half height of 9.6 but fits within 40.
    const Case cases[] = {
        {"as it was made", [] {}, true},
        {"its parent moves away", [&] { parent.SetLocalPosition(Vec2{20, 0}); }, false},
        {"the camera follows", [&] { camera.Owner().SetLocalPosition(Vec2{20, 0}); }, true},
        {"bent out of sight", [&] { sprite.Bend(Affine::Placed({0, 30})); }, false},
        {"the camera looks from farther away", [&] { camera.HalfHeight = 40; }, true},
        {"on a layer that it does not see", [&] { thing.SetLayer(ObjectLayer::Collected); }, false},
        {"which it sees now", [&] { camera.ObjectLayers = OnlyLayer(ObjectLayer::Collected); }, true},
        {"switched off", [&] { thing.SetActive(false); }, false},
        {"and on", [&] { thing.SetActive(true); }, true},
        {"no camera", [&] { camera.SetEnabled(false); }, false},
    };
    for (const Case& c : cases) {
        // Settles everything first, so that the change alone has to trigger the next culling.
        stage.Cull();  // a frame in which nothing happens
        c.change();
        stage.Cull();
        EXPECT_EQ(sprite.IsVisible(), c.seen) << c.name;
        EXPECT_EQ(stage.CollidersAt(thing.WorldPosition().XY()).size(), c.seen ? 1u : 0u) << c.name;
    }

    camera.SetEnabled(true);
    Object& land = objects.New("land");
    // The cases above left the camera seeing only this layer.
    land.SetLayer(ObjectLayer::Collected);
    land.Add<GroundView>("ground");
    stage.Cull();
    ASSERT_EQ(camera.Ground().size(), 1u);
    const Vec2 before = camera.Ground()[0].Corners[0].Place;
    land.SetLocalPosition(Vec2{1, 0});
    stage.Cull();
    // Moving the ground must make it stale; otherwise the camera would keep the old corners.
    EXPECT_EQ(camera.Ground()[0].Corners[0].Place, (before + Vec2{1, 0}));
}

TEST(StageTest, SparksLieOnTheLayerOfTheirObject) {
    TestWorld world;
    const Provided<Clock> clock;
    const Provided<RandomServices> random{1};
    Camera& camera = world.TheObjects.New("camera").Add<Camera>();
    camera.ObjectLayers = OnlyLayer(ObjectLayer::Collected);
    Object& thing = world.TheObjects.New("thing");
    // Plays at once, and with a Rate of 0 there are just the three sparks of the burst.
    thing.Add<ParticleView>(ParticleEffect{.Burst = 3});
    for (const int layer : {ObjectLayer::Default, ObjectLayer::Collected}) {
        // The object's layer travels with the quads in the late callback, so it is set before
        // RunLate, and Cull comes last.
        thing.SetLayer(layer);
        world.TheLifecycle.RunLate();
        world.TheStage.Cull();
        EXPECT_EQ(camera.Sprites().Quads().size(), layer == ObjectLayer::Collected ? 3u : 0u);
    }
}

}  // namespace
