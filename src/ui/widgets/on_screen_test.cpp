#include "ui/widgets/on_screen.h"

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
    WidgetOnScreen() : TestScreen("popup Offer \"Offer\"\n  button Go \"Go\"\n") {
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
    go.SetShift({-go.Centre().X, 0});
    EXPECT_EQ(seen(), std::pair(true, false));
    go.Hide();
    EXPECT_EQ(seen(), std::pair(false, false));
}
