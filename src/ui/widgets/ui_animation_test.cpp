/*
 * Plays the animations on a real popup and samples scale and shift at chosen moments. The waits
 * follow from the lengths in the Start methods, so a change there must be matched here.
 */
#include "ui/widgets/ui_animation.h"

#include "ui/test_screen.h"

namespace {

struct UiAnimations : TestScreen {
    UiAnimations() : TestScreen("popup Offer \"Offer\"\n  button Go \"Go\"\n  badge News \"1\"\n") {
        CreateGamePopup("Offer");
        Wait(1);
    }
    View& offer() { return *The<Interface>().OpenViews().front(); }
};

}  // namespace

TEST_F(UiAnimations, GoOnUntilStoppedAndLeaveTheWidgetAsItWas) {
    const Widget go = offer()["Go"], news = offer()["News"];
    UiPulse pulse(go);
    UiNotification notification(news);
    EXPECT_FALSE(news.IsShown());
    for (UiAnimation* animation : {static_cast<UiAnimation*>(&pulse), static_cast<UiAnimation*>(&notification)}) {
        animation->Play();
        animation->Play();
    }
    for (int round = 0; round < 3; ++round) {
        // The pulse has shrunk by 0.07 + 0.3 = 0.37 seconds and holds until 0.47. The bubble is up
        // from 0.3 to 0.9.
        Wait(0.4);  // where both are farthest from rest
        EXPECT_NEAR(go.Scale().X, 0.95f, 0.01f);
        EXPECT_NEAR(news.Shift().Y, 30, 1);
        Wait(1.07 - 0.4);
        EXPECT_NEAR(go.Scale().X, 1, 0.01f);
        // A bubble round takes 1.2 seconds against 1.07 for the pulse, so it is restarted to keep
        // both in step.
        notification.Stop(), notification.Play();  // its rounds are longer
    }
    Wait(0.4);
    pulse.Stop(), notification.Stop();
    EXPECT_FALSE(news.IsShown());
    EXPECT_NEAR(go.Scale().X, 0.95f, 0.01f);  // eases back
    Wait(0.7);
    EXPECT_EQ(go.Scale(), (Vec2{1, 1}));
}

TEST_F(UiAnimations, RestWhereTheyAreNotWanted) {
    const Widget go = offer()["Go"];
    UiPulse pulse(go);
    pulse.SetForceDisabled(true);
    pulse.Play();
    Wait(0.4);
    EXPECT_EQ(go.Scale(), (Vec2{1, 1}));

    pulse.SetForceDisabled(false);
    // The disabled Play left the pulse active, so Play alone would return early.
    pulse.Stop(), pulse.Play();
    Wait(0.4);
    EXPECT_NEAR(go.Scale().X, 0.95f, 0.01f);
    go.Hide();
    pulse.Stop();
    EXPECT_EQ(go.Scale(), (Vec2{1, 1}));
}
