/*
 * Opens the system popups on a test screen and checks what is visible, what is paused and which
 * texts appear. The fixture provides the services and two configurations, and tests change the
 * device's network or the purchase configuration between steps. Wait lets polls and transitions
 * run, so its lengths are tied to the polling intervals set below.
 */
#include "ui/system_popups/system_popups.h"

#include "app/config/app_config.h"
#include "app/config/iap_config.h"
#include "app/device/reachability_service.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "app/loading/loader.h"
#include "app/systems/game_state_service.h"
#include "app/systems/round_records.h"
#include "app/systems/splash_screen_blocker.h"
#include "app/tracking/tracking.h"
#include "ui/screens/main_menu.h"
#include "ui/system_popups/ad_popups.h"
#include "ui/system_popups/force_update_popup_view.h"
#include "ui/system_popups/purchase_popups.h"
#include "ui/system_popups/reachability_popup_view.h"
#include "ui/test_screen.h"
#include "ui/texts/localization.h"

namespace {

// Searches the widget and everything below it, depth first, because the text may sit in any nested
// child.
bool Says(const Widget& widget, std::string_view text) {
    if (widget.Text().find(text) != std::string::npos) return true;
    for (int i = 0; i < widget.ChildCount(); ++i) {
        if (Says(widget.Child(i), text)) return true;
    }
    return false;
}

struct SystemPopups : TestScreen {
    SystemPopups()
        : TestScreen("screen MainMenu\n", [](Interface& interface) {
              AddSystemPopups(interface);
              interface.AddClass<MainMenuView>("MainMenu");
          }) {}

    Provided<AppPausedService> pauses;
    Provided<FendralService> hub;
    Provided<Tracking> tracking;
    Provided<GameStateService> state;
    Provided<LocalizationService> texts;
    AppConfig app{.UseReachability = true,
                  .ReachabilityOnlineInterval = 1,
                  .ReachabilityOfflineInterval = 1,
                  .ReachabilityShowOfflinePopup = true};
    Provide<const AppConfig> appHere{app};
    IapConfig iap{.SpawnFailPopup = true,
                  .FailPopup = {"IapFailPopup"},
                  .SpawnPurchaseCancelledPopup = true,
                  .PurchaseCancelledPopup = {"IapPurchaseCancelledPopup"}};
    Provide<const IapConfig> iapHere{iap};
    // Declared last and so destroyed first, while the services its tasks use still exist.
    Scope life{"test"};
};

TEST_F(SystemPopups, PlayStandsStillWhileTheDeviceIsOffline) {
    The<Device>().Network = NetworkKind::None;
    Loading loading("reachability", life);
    InitReachability(loading);
    Wait(1);
    EXPECT_EQ(Seen(), "");  // not before the game is ready
    // Readiness alone opens the popup, as the device was found offline before.
    state.SetGameReady(true);
    Wait(1);
    EXPECT_EQ(Seen(), "ReachabilityPopup");
    // A local network counts as online, just as the carrier's does further down.
    The<Device>().Network = NetworkKind::Local;
    Wait(2);

    struct Case {
        const char* Name;
        bool HasMenu, WasPaused, IsPausedMeanwhile, IsPausedAfterwards;
    };
    // In a map the popup sets the pause and lifts it again. A pause that was there before stays,
    // and behind the main menu none is set.
    const Case cases[] = {
        {"in a map", false, false, true, false},
        {"paused by somebody else", false, true, true, true},
        {"behind a menu nothing is played", true, false, false, false},
    };
    for (const Case& c : cases) {
        const GameEntity menu = c.HasMenu ? CreateGameScreen("MainMenu") : GameEntity();
        // Has to precede the loss of the network, because the popup notes on opening whether a
        // pause already exists.
        contexts.GameState.Set<Pause>(c.WasPaused);
        The<Device>().Network = NetworkKind::None;
        Wait(2.5);
        EXPECT_EQ(Seen(), c.HasMenu ? "ReachabilityPopup MainMenu" : "ReachabilityPopup") << c.Name;
        EXPECT_EQ(contexts.GameState.Has<Pause>(), c.IsPausedMeanwhile) << c.Name;
        // Retry only shows an overlay for a second; the popup goes when a poll finds the network
        // again.
        Tap("Retry");
        EXPECT_TRUE(contexts.App.Has<AsyncLoading>()) << c.Name;
        PressBack();
        The<Device>().Network = NetworkKind::Carrier;
        Wait(2.5);
        EXPECT_FALSE(contexts.App.Has<AsyncLoading>()) << c.Name;
        EXPECT_EQ(Seen(), c.HasMenu ? "MainMenu" : "") << c.Name;
        EXPECT_EQ(contexts.GameState.Has<Pause>(), c.IsPausedAfterwards) << c.Name;
        // Removes the menu, or the next case would start behind it.
        if (menu) menu.Set<Destroyed>(true);
        Wait(1);
    }
}

TEST_F(SystemPopups, TheCallerWaitsUntilThePlayerKnowsThatThereIsNoInternet) {
    const Task<> seen = ShowNoInternetPopup(life);
    Wait(1);
    EXPECT_TRUE(seen.IsRunning());
    // One blocker is held while the popup is open, and it is gone as soon as the task completes.
    EXPECT_EQ(contexts.App.Get<SplashScreenBlockers>().Value.size(), 1u);
    Tap("Close");
    EXPECT_FALSE(seen.IsRunning());
    EXPECT_TRUE(contexts.App.Get<SplashScreenBlockers>().Value.empty());
}

TEST_F(SystemPopups, OnlyTheButtonOfAGenericPopupActs) {
    int acted = 0;
    const auto show = [&] {
        ShowGenericPopup({.Title = "Hello", .ButtonAction = [&] { ++acted; }});
        Wait(1);
        EXPECT_EQ(Seen(), "GenericPopup");
    };
    show();
    // The back key closes the popup without its action, so the count is still 0.
    PressBack();
    Wait(1);
    EXPECT_EQ(acted, 0);
    show();
    Tap("Close");
    EXPECT_EQ(acted, 1);
    Wait(1);
    EXPECT_EQ(Seen(), "");
}

TEST_F(SystemPopups, FailedPurchasesSayWhy) {
    // One row is a failure, the settings it meets, and the popup and text expected; an empty Seen
    // means that nothing opens.
    struct Case {
        const char* Reason;
        PopupMode OfItem;
        bool OnFailure, OnCancelled;  // as configured
        const char *Seen, *Text;
    };
    using enum PopupMode;
    // A cancelled purchase shows the same words in either popup. An unknown, empty or unworded
    // reason falls back to the general message, and the item's Enabled or Disabled overrides the
    // configuration.
    const Case cases[] = {
        {"payment_declined", UseIapConfig, true, true, "IapFailPopup", "Your payment was declined."},
        {"signature_invalid", UseIapConfig, true, true, "IapFailPopup", "The store did not confirm"},
        {"", UseIapConfig, true, true, "IapFailPopup", "The store did not confirm"},
        {"user_cancelled", UseIapConfig, true, true, "IapPurchaseCancelledPopup", "Nothing was bought."},
        {"user_cancelled", UseIapConfig, true, false, "IapFailPopup", "Nothing was bought."},
        {"unknown", UseIapConfig, false, true, "", ""},
        {"unknown", Enabled, false, true, "IapFailPopup", "The store did not confirm"},
        {"unknown", Disabled, true, true, "", ""},
    };
    for (const Case& c : cases) {
        // The configuration is provided by reference, so the next call already sees these values.
        iap.SpawnFailPopup = c.OnFailure;
        iap.SpawnPurchaseCancelledPopup = c.OnCancelled;
        ShowPurchaseFailed(c.Reason, c.OfItem);
        ShowPurchaseFailed(c.Reason, c.OfItem);  // the second call opens no second popup
        Wait(1);
        EXPECT_EQ(Seen(), c.Seen) << c.Reason;
        // Without a popup there is no front view to search and no button to tap.
        if (!*c.Seen) continue;
        const View& popup = *The<Interface>().OpenViews().front();
        EXPECT_TRUE(Says(popup.Root(), c.Text)) << c.Text;
        Tap("Close");
        Wait(1);
        EXPECT_EQ(Seen(), "");
    }
}

TEST_F(SystemPopups, AdsAndPurchasesCoverTheGameWhileTheyLast) {
    {
        // The blocks end the covers: each destructor has to take back its flag and overlay before
        // the final check.
        const LoadingAd ad;
        EXPECT_TRUE(pauses.IsShowingAd());
        // The two overlays differ: the ad's fades in, and the purchase's can be cancelled.
        EXPECT_TRUE(contexts.App.Holder<AsyncLoading>().Has<AsyncLoadingFadeIn>());
    }
    {
        const Purchasing purchase;
        EXPECT_TRUE(pauses.IsPurchasing);
        EXPECT_TRUE(contexts.App.Holder<AsyncLoading>().Has<Cancelable>());
    }
    EXPECT_FALSE(pauses.IsShowingAd() || pauses.IsPurchasing || contexts.App.Has<AsyncLoading>());
}

TEST_F(SystemPopups, OnlyVersionsThatStillDoMayWaitForTheirUpdate) {
    struct Case {
        const char *Version, *Least;
        bool CanSkip;
    };
    // "1.4" counts as older than "1.4.0" but not the reverse, and 10 is compared with 9 as a
    // number.
    const Case cases[] = {
        {"1.4.0", "1.4", true}, {"1.4", "1.4.0", false}, {"1.3.9", "1.4", false}, {"1.10", "1.9", true}};
    for (const Case& c : cases) EXPECT_EQ(IsOlderVersion(c.Version, c.Least), !c.CanSkip) << c.Version;
    // The first two have fewer than two parts, "1..2" has an empty one, and the others contain
    // something other than digits. The valid "1.0" beside them shows that the minimum is checked
    // too.
    for (const char* wrong : {"", "1", "1.x", "1..2", "1.2-beta", "-1.2"}) {
        EXPECT_THROW(IsOlderVersion("1.0", wrong), ArgumentError) << wrong;
    }
}

}  // namespace
