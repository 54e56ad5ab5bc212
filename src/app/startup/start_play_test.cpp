/*
 * Starts the whole game on a temporary folder and drives it frame by frame, as a phone would. The
 * tests make a loader fail, block the splash screen, restart on the same folder, make saving
 * impossible, or pause and quit early. Each then checks what the player would see, what was logged
 * or what was stored. Waiting is done with RunUntil or a bounded loop, so a start that hangs fails
 * the test instead of blocking it.
 */
#include <gtest/gtest.h>

#include "app/config/config.h"
#include "app/config/iap_config.h"
#include "app/device/notification_service.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "app/hub/sessions_service.h"
#include "app/systems/app_systems.h"
#include "app/systems/splash_screen_blocker.h"
#include "base/core/log.h"
#include "base/records/json.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "services/purchases/iap_service.h"
#include "testing/test_game.h"
#include "ui/modals/modal_queries.h"
#include "ui/modals/modal_service.h"
#include "ui/modals/modal_stage_view.h"

namespace {

// The game starts without a loader that fails, or after the player has retried an essential one.
TEST(Start, SurvivesEachLoaderThatFails) {
    std::vector<decltype(Loader::Load)> tried;
    for (const Loader& loader : AllLoaders()) {
        // Loaders without work share one function, and need only one try.
        if (std::ranges::find(tried, loader.Load) != tried.end()) continue;
        tried.push_back(loader.Load);
        TemporaryFolder folder;
        // A new folder and a new game for each loader, so that nothing saved in one try changes
        // the next.
        TestGame game(folder.Path);
        LoaderCollection& loaders = The<LoaderCollection>();
        // Set before the first frame, so that the loader cannot have run already.
        loaders.FailNext(loader.Id);
        std::vector<std::string> errors;
        const LogWatch watch([&](const LogLine& line) {
            if (line.Level >= LogLevel::Error) errors.emplace_back(line.Text);
        });

        bool wasAsked = false;
        for (int frame = 0; frame < 600 && !The<GameStateService>().IsGameReady(); ++frame) {
            game.Runs.Frame();
            const Widget again = The<Interface>().FindToTap("TryAgain");
            // The button is tapped once only. A loader that failed again after the retry would
            // leave the game not ready, and the loop would run out after 600 frames.
            if (!again || wasAsked) continue;
            wasAsked = true;
            The<Input>().Press(0, again.Owner()->OwnCanvas().ToScreen(again.Centre()));
            The<Input>().Release(0, again.Owner()->OwnCanvas().ToScreen(again.Centre()));
        }
        EXPECT_TRUE(The<GameStateService>().IsGameReady()) << loader.Id;
        // The game can be ready while later loaders are still to start, so the checks below wait
        // until every loader has had its turn.
        game.RunUntil([&] { return std::ssize(loaders.Started()) == loaders.Count(); });
        OpenModal("Trovara SettingsScreen");  // uses many of the services
        // Leaves time for the start screens to go, which happens three frames after the game is
        // ready.
        for (int frame = 0; frame < 10; ++frame) game.Runs.Frame();
        // No start screen may be left, even if the loader that failed was the one that removes the
        // first screen.
        for (const View* view : The<Interface>().OpenViews())
            EXPECT_NE(view->OwnCanvas().Settings().Name, "Start") << loader.Id;
        EXPECT_EQ(loaders.Failed(), std::vector{loader.Id});
        EXPECT_EQ(errors, std::vector{std::string(loader.Id) + ": told to fail"});  // and no error follows from it
        // The player is asked about an essential loader and about no other, which is why both
        // flags must agree.
        EXPECT_EQ(wasAsked, loader.IsEssential) << loader.Id;
    }
}

TEST(Start, IsReportedStepByStep) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    // Held by reference, so that the condition below sees the text once the service has written
    // it.
    const std::string& report = The<PerformanceService>().Diagram();
    ASSERT_TRUE(game.RunUntil([&] { return !report.empty(); }));
    ProfilingSnapshot read;
    Problems problems;
    ASSERT_TRUE(ReadJson(report, read, problems)) << problems.Text();
    // A set, because the order of the steps does not matter here. The comparison at the end finds
    // a missing step as well as an unexpected one.
    std::set<std::string> steps;
    for (const ProfilingSnapshotItem& item : read.Items) steps.insert(item.Name);
    // These two steps are reported too, but are not loaders.
    std::set<std::string> expected{"LoadingSequence", "FeatureService"};
    for (const Loader& loader : AllLoaders()) {
        // A name equal to the id counts as no name given.
        EXPECT_NE(loader.Name, loader.Id) << "it has no name";
        expected.emplace(loader.Name);
    }
    EXPECT_EQ(steps, expected);
}

TEST(Start, TheSplashScreenMakesRoomForQuestions) {
    TemporaryFolder folder;
    TestGame game(folder.Path);
    const auto isSeen = [&] {
        // Each call runs one frame before it looks, so asking also moves the game on.
        game.Runs.Frame();
        const auto open = The<Interface>().OpenViews();
        return std::ranges::any_of(open,
                                   [](View* view) { return view->TemplateName() == "SplashScreen" && view->IsOn(); });
    };
    // Made before the first frame, so that the splash screen finds a blocker when it is created.
    std::optional<SplashScreenBlocker> first(SplashScreenBlockerReason::Gdpr);
    while (!Maybe<AppSystems>()) EXPECT_FALSE(isSeen());  // the screen was created while it was blocked
    {
        // Taken before the first blocker is released, so that there is no moment without one. The
        // screen must stay hidden until both are gone.
        const SplashScreenBlocker second(SplashScreenBlockerReason::NoInternet);
        first.reset();
        EXPECT_FALSE(isSeen());
    }
    // Allows the screen two frames to come back, as the second call runs only if the first returns
    // false.
    EXPECT_TRUE(isSeen() || isSeen());
}

TEST(Start, HearsWhichNotificationsHaveAppearedMeanwhile) {
    const TemporaryFolder folder;
    {
        // This game ends with the block, before the next one opens the same folder.
        TestGame game(folder.Path);
        const NotificationService* service = nullptr;
        ASSERT_TRUE(game.RunUntil([&] {
            service = Maybe<NotificationService>();
            return service && service->HasPermissions();
        }));
        // With the clock two days on, "coins" after 1 day is due and "party" after 30 days is not.
        // That leaves the one scheduled notification expected at the end.
        for (const auto& [id, days] : {std::pair{"coins", 1}, {"party", 30}}) {
            The<Notifications>().Schedule(
                service->CreateNotification(id, {.DeliveryTime = The<Clock>().UtcNow() + std::chrono::days(days)}));
        }
    }
    TestGame game(folder.Path);
    The<Clock>().SetDeviceTime(The<Clock>().UtcNow() + std::chrono::days(2));
    The<Notifications>().TapNext("ln_coins");
    ASSERT_TRUE(game.RunUntil([] { return The<Notifications>().Opener().has_value(); }));
    EXPECT_EQ(The<Notifications>().Scheduled().size(), 1u);
}

TEST(Start, SaysThatNothingIsSavedOnceAndBeforeEachPurchase) {
    const TemporaryFolder folder;
    // A folder stands where the store wants its file, so nothing can be saved.
    std::filesystem::create_directories(folder.Path / "player.db");  // so that it cannot be a file
    TestGame game(folder.Path);
    const auto isOpen = [](const char* popup) { return [popup] { return IsModalShowed(popup); }; };
    ASSERT_TRUE(game.RunUntil(isOpen("NotSavedPopup")));
    The<ModalService>().CloseAllModals(ModalCategory::ModalPopup);
    // Waits in vain on purpose: once closed, the popup must not come back by itself.
    EXPECT_FALSE(game.RunUntil(isOpen("NotSavedPopup")));
    for (int purchase = 0; purchase < 2; ++purchase) {
        const Task<TransactionResult> order = The<IapService>().PurchaseProduct(*Config<IapConfig>().NoAds, {"test"});
        // The order is already over when the call returns, so no purchase is left pending that
        // could not be recorded.
        EXPECT_FALSE(order.IsRunning());
        EXPECT_TRUE(game.RunUntil(isOpen("IapFailPopup")));
        The<ModalService>().CloseAllModals(ModalCategory::ModalPopup);
        game.Runs.Frame();
    }
    game.Runs.Quit();
    // The program also reports the failed saving through its exit code.
    EXPECT_NE(game.Runs.Run(), 0);
}

// Pause, resume, low memory and quit, each at different moments of the start.
TEST(Start, TakesWhatThePhoneSaysAtAnyMoment) {
    // Stops the start at different depths, from before the first frame to 100 frames in. The flags
    // below record how far each run came, so the expectations do not depend on which loader runs
    // in which frame.
    for (const int frames : {0, 1, 3, 6, 12, 100}) {
        TemporaryFolder folder;
        int unloads = 0, ends = 0;
        bool hasSession = false, hasStarted = false;
        const LogWatch watch([&](const LogLine& line) { hasStarted |= line.Text == "Loading finished."; });
        {
            TestGame game(folder.Path);
            for (int frame = 0; frame < frames; ++frame) game.Runs.Frame();
            const bool hubRuns = Maybe<FendralService>();
            hasSession = Maybe<SessionsService>();
            // Declared after the game, so the connections end before the hub does.
            Scope test("test");
            if (hubRuns) {
                The<FendralService>().UnloadingUnused.Connect(test, [&] { ++unloads; });
                The<FendralService>().Deinited.Connect(test, [&] { ++ends; });
            }
            game.Runs.SetPaused(true);
            if (hubRuns) EXPECT_TRUE(The<AppPausedService>().IsPaused()) << frames;
            game.Runs.SetPaused(false);
            game.Runs.LowOnMemory.Raise();
            // The flag counts as 0 or 1: one unload if loading had finished, otherwise none.
            EXPECT_EQ(unloads, hasStarted) << frames;  // not while the game is loading
            game.Runs.Quit();
            EXPECT_EQ(game.Runs.Run(), 0);
            // Likewise, the hub ends exactly once if it existed and not at all if it did not.
            EXPECT_EQ(ends, hubRuns) << frames;
        }
        // Opened anew after the game is gone, so this reads what really reached the folder. The
        // key is there exactly if the session service had been created.
        EXPECT_EQ(Store(folder.Path).Has("Fendral.Session.LastSession"), hasSession) << frames;
    }
}

}  // namespace
