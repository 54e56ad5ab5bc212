// What the player and the game see of outside parties, however these answer.
#include "app/data/user_data.h"
#include "app/hub/app_paused_service.h"
#include "app/startup/loader.h"
#include "app/systems/game_records.h"
#include "app/tracking/tracking.h"
#include "engine/device/device.h"
#include "engine/store/store.h"
#include "services/ads/ad_service.h"
#include "services/ads/ui_banner.h"
#include "ui/system_popups/system_popups.h"
#include "ui/test_screen.h"
#include "ui/texts/localization.h"

namespace {

// A screen with one button for an ad, the system popups and the banner class, together with the
// services that the ads work with.
class ServicesTest : public TestScreen {
protected:
    ServicesTest()
        : TestScreen("column Offer\n  button Watch @Generic.OkButton\n", [](Interface& interface) {
              AddSystemPopups(interface);
              interface.AddClass<UiBanner>();
          }) {
        CreateAds(loading);
    }

    // What is seen then, and closed again.
    std::string SeenInTheEnd() {
        Wait(3);
        const std::string seen = Seen();
        // Back is pressed even if nothing was seen. Either way the screen must be empty
        // afterwards, so that a popup can't leak into the next case.
        PressBack();
        Wait(1);
        EXPECT_EQ(Seen(), "");
        return seen;
    }

    Provided<LocalizationService> texts;
    Provided<UserData> player{The<Store>()};
    Provided<AppPausedService> paused;
    Provided<Tracking> tracking;
    Provided<AdService> ads;
    Scope life{"test"};
    // Built from life, which therefore has to be declared first.
    Loading loading{"services", life};
};

// Writes the result only when the ad service has answered, so the bool behind the pointer must
// outlive the task.
Task<> Watch(Scope& scope, Ad ad, bool* result, Widget button = {}) {
    AdService& ads = The<AdService>();
    *result = ad == Ad::Interstitial ? co_await ads.ShowInterstitial(scope, {"map", "completed"}, button)
                                     : co_await ads.ShowRewardedVideo(scope, {"boosters", "next_area"}, button);
}

TEST_F(ServicesTest, AdsComeOrThePlayerIsTold) {
    struct Case {
        Ad ad;
        Reply reply;
        NetworkKind network;
        bool isShown;
        const char* seen;
    };
    // A missing interstitial passes silently, but a player who asked for a rewarded video gets a
    // popup. Without a network the video fails even though the ad party would say yes.
    const Case cases[] = {
        {Ad::Interstitial, Reply::Yes, NetworkKind::Local, true, ""},
        {Ad::Interstitial, Reply::No, NetworkKind::Local, false, ""},
        {Ad::RewardedVideo, Reply::Yes, NetworkKind::Carrier, true, ""},
        {Ad::RewardedVideo, Reply::No, NetworkKind::Local, false, "NoAdsPopup"},
        {Ad::RewardedVideo, Reply::Yes, NetworkKind::None, false, "NoAdsPopup"},
    };
    for (const Case& c : cases) {
        The<Device>().Replies[Party::Ads] = c.reply;
        The<Device>().Network = c.network;
        // Starts as the opposite of what is expected, so a task that never finishes fails the
        // check below.
        bool isShown = !c.isShown;
        Watch(life, c.ad, &isShown).Forget();
        // The flag must be up as soon as the ad is requested, before any time passes, and must
        // come down after a failure too.
        EXPECT_TRUE(paused.IsShowingAd());
        EXPECT_EQ(SeenInTheEnd(), c.seen) << The<Journal>().Lines().back();
        EXPECT_FALSE(paused.IsShowingAd());
        EXPECT_EQ(isShown, c.isShown) << The<Journal>().Lines().back();
    }
}

TEST_F(ServicesTest, TheButtonForAnAdRestsUntilTheAdIsOver) {
    const Widget button = views.On(CanvasType::Game).Make("Offer")["Watch"];
    bool isShown = false;
    Watch(life, Ad::RewardedVideo, &isShown, button).Forget();
    // Checked before the first wait: the button has to be disabled within the call itself, or a
    // quick second press could ask for another ad.
    EXPECT_FALSE(button.IsEnabled());
    Wait(3);
    EXPECT_TRUE(isShown && button.IsEnabled());
}

TEST_F(ServicesTest, BannersHaveRoomWhileAGameIsPlayed) {
    const Widget room = views.On(CanvasType::Game).Make("UiBanner").Root();
    // Sets both conditions, lets two frames pass for the layout to follow, and then measures. A
    // room that is shown but has another height than 150 counts as missing.
    const auto isThere = [&](bool isPlayed, bool areAdsDisabled) {
        contexts.App.Set<ActiveGame>(isPlayed);
        SetAdsDisabled(areAdsDisabled);
        Frame();
        Frame();
        return room.IsShown() && room.Bounds().Height() == 150;
    };
    EXPECT_FALSE(isThere(false, false));
    EXPECT_TRUE(isThere(true, false));
    // Disabled ads win over a running game.
    EXPECT_FALSE(isThere(true, true));
}

}  // namespace
