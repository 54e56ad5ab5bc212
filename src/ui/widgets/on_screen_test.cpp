/*
 * Checks the corner count on plain rectangles first, then on a real button in a popup, and last on
 * a sign in the world seen through a camera. The popup tests share a fixture that opens the popup
 * and waits a second before anything is measured.
 */
#include "ui/widgets/on_screen.h"

#include "engine/canvas/canvas.h"
#include "engine/scene/camera.h"
#include "engine/scene/objects.h"
#include "ui/test_screen.h"

TEST(OnScreen, CountsCorners) {
    struct Case {
        Rect Where;
        int Corners;
    };
    const Case cases[] = {
        {{{0, 0}, {99, 99}}, 4},     {{{0, 0}, {100, 99}}, 2},
        {{{-1, -1}, {50, 50}}, 1},   {{{-5, 10}, {105, 20}}, 0},  // it lies across the whole screen
        {{{200, 10}, {300, 20}}, 0},
    };
    for (const Case& c : cases) EXPECT_EQ(CornersOnScreen(c.Where, {100, 100}), c.Corners) << c.Where.Min.X;
}

struct WidgetOnScreen : TestScreen {
    WidgetOnScreen() : TestScreen("popup Offer \"Offer\"\n  button Go \"Go\"\nstack Sign width=200 height=100\n") {
        CreateGamePopup("Offer");
        Wait(1);
    }
};

TEST_F(WidgetOnScreen, FollowsShiftScaleAndHiding) {
    const Widget go = (*The<Interface>().OpenViews().front())["Go"];
    const auto seen = [&] { return std::pair(IsVisibleFrom(go), IsFullyVisibleFrom(go)); };
    const Rect plain = ToScreenSpace(go);
    EXPECT_EQ(seen(), std::pair(true, true));
    go.SetScale(0.5f);
    EXPECT_NEAR(ToScreenSpace(go).Width(), plain.Width() / 2, 0.1f);
    // Puts the button's centre on the left edge of the screen. Two of its corners are then
    // outside, so it is visible but not fully.
    go.SetShift({-go.Centre().X, 0});
    EXPECT_EQ(seen(), std::pair(true, false));
    go.Hide();
    EXPECT_EQ(seen(), std::pair(false, false));
}

TEST_F(WidgetOnScreen, IsProjectedByTheCameraOnACanvasInTheWorld) {
    Canvas canvas(The<Interface>(), {.Name = "sign", .Mode = CanvasMode::World});
    // At 0.01 world units for each canvas unit, the sign of 200 by 100 measures 2 by 1 in the
    // world.
    canvas.SetPlacement(Affine::Placed({1, 2}, 0, {0.01f, 0.01f}), {200, 100}, {});
    const Widget sign = canvas.Make("Sign").Root();
    Frame();

    struct Case {
        float HalfHeight, Width;  // the camera's zoom; the sign's width in pixels
        int Corners;
    };
    Camera& camera = The<Objects>().New("camera").Add<Camera>();
    // At 9.6 the 2 units of width take 200 pixels, so a unit is 100 pixels. Each halving of
    // HalfHeight doubles that, and the enlarged sign loses corners from 4 down to 0.
    for (const Case& c : {Case{9.6f, 200, 4}, {4.8f, 400, 2}, {2.4f, 800, 1}, {1.2f, 1600, 0}}) {
        camera.HalfHeight = c.HalfHeight;
        EXPECT_NEAR(ToScreenSpace(sign, &camera).Width(), c.Width, 0.1f);
        EXPECT_EQ(CountCornersVisibleFrom(sign, &camera), c.Corners) << c.HalfHeight;
    }
}
