/*
 * Checks the canvas factor against worked numbers, and the camera's fit through a small scene in
 * which the record changes after the start.
 */
#include "app/systems/safe_area.h"

#include "app/systems/safe_area_camera.h"
#include "engine/scene/camera.h"
#include "engine/scene/test_world.h"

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

TEST(SafeArea, ACameraShowsAllOfItsPictureBetweenTheNotches) {
    struct Case {
        Vec2 screen;
        SafeAreaRecord area;
        float halfHeight, up;
    };
    // In the last case 1600 x 1600 pixels stay free, wider than 9:16, so the height decides: 8 *
    // 2000 / 1600 = 10. The insets differ by 200 pixels, and 10 / 2000 * 200 = 1 upwards.
    const Case cases[] = {
        {{1080, 1920}, {}, 8, 0},
        {{1600, 1920}, {}, 8, 0},
        {{1080, 2400}, {}, 10, 0},
        {{1600, 2000}, {.Top = 300, .Bottom = 100}, 10, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.screen.X / c.screen.Y);
        TestWorld world;
        Contexts contexts;
        world.TheStage.SetScreen(c.screen);
        // The first fit uses this other area, so the expected values also show that a second fit
        // starts from the original 8 and not from the first result.
        contexts.App.Replace(SafeAreaRecord{.Top = 50});
        Object& eye = world.TheObjects.New("eye");
        Camera& camera = eye.Add<Camera>();
        camera.HalfHeight = 8;
        eye.Add<SafeAreaCamera>(9.0f / 16);
        world.TheLifecycle.RunStarts();

        contexts.App.Replace(c.area);
        contexts.App.DeliverEvents();
        EXPECT_FLOAT_EQ(camera.HalfHeight, c.halfHeight);
        EXPECT_FLOAT_EQ(eye.WorldPosition().Y, c.up);
    }
}
