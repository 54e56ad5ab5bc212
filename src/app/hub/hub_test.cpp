/*
 * Tests the hub, the session count and the stored playing time by starting and ending small runs
 * of the app in a temporary folder. A Launch builds the stores and then the services through the
 * start-up functions, Frame moves the clock and calls the hub, and the destructor shuts the hub
 * down. Since the folder outlives a Launch, a second one reads what the first has saved.
 */
#include <gtest/gtest.h>

#include <optional>

#include "app/data/user_data.h"
#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "app/hub/sessions_service.h"
#include "app/startup/loaders.h"
#include "base/files/temporary_folder.h"
#include "base/tasks/main_thread.h"
#include "engine/store/store.h"

namespace {

// One run of the game. The destructor ends it.
struct Launch {
    explicit Launch(const std::string& folder) : Data(folder), Player(Data) {
        InitFendral(Made);
        InitAppInstall(Made);
        InitFirstSession(Made);
        InitSessionService(Made);
    }
    ~Launch() { Hub().Deinit(); }

    FendralService& Hub() { return The<FendralService>(); }
    SessionsService& Sessions() { return The<SessionsService>(); }
    void Frame(double seconds = 1.0 / 60) {
        Time.Advance(seconds);
        Hub().Update();
    }

    // The order matters: the clock comes first, as later members use it, and `Made` last, so that
    // its services end before the stores and tasks above.
    Provided<Clock> Time;
    Provided<Tasks> Waiting{Time};
    Scope App{"app"};
    Provided<Store> Data;
    Provided<UserData> Player;
    Loading Made{"test", App};
};

class HubTest : public testing::Test {
protected:
    TemporaryFolder folder;
};

TEST_F(HubTest, ASessionBeginsWithEachStartAndReturn) {
    std::optional<Launch> launch(folder.Path);
    const DateTime install = launch->Hub().AppInstall, first = launch->Sessions().SessionStartTime();
    EXPECT_EQ(install, launch->Time.UtcNow());
    EXPECT_TRUE(launch->Hub().IsFirstSession);
    EXPECT_EQ(launch->Sessions().TotalSessions(), 1);
    EXPECT_EQ(launch->Sessions().LastSessionStartTime(), FromTicks(0));

    launch.reset();
    launch.emplace(folder.Path);
    EXPECT_EQ(launch->Hub().AppInstall, install);
    EXPECT_FALSE(launch->Hub().IsFirstSession);
    EXPECT_EQ(launch->Sessions().LastSessionStartTime(), first);
    EXPECT_EQ(launch->Sessions().TotalSessions(), 2);

    AppPausedService& app = The<AppPausedService>();
    const auto sessionsAfterReturn = [&] {
        app.SetPaused(true);
        app.SetPaused(false);
        return launch->Sessions().TotalSessions();
    };
    // Set back by hand, to show that the three excused returns leave it alone and that the counted
    // one clears it.
    launch->Hub().IsFirstSession = true;
    app.SetShowingAd(true);
    EXPECT_EQ(sessionsAfterReturn(), 2) << "from an ad";
    app.SetShowingAd(false);
    app.IsPurchasing = true;
    EXPECT_EQ(sessionsAfterReturn(), 2) << "from a purchase";
    app.IsPurchasing = false;
    app.IsCheckingNotificationPermissions = true;
    EXPECT_EQ(sessionsAfterReturn(), 2) << "from a question of the phone";
    EXPECT_TRUE(launch->Hub().IsFirstSession);
    app.IsCheckingNotificationPermissions = false;
    EXPECT_EQ(sessionsAfterReturn(), 3);
    EXPECT_FALSE(launch->Hub().IsFirstSession);
}

TEST_F(HubTest, PlayingTimeIsStoredWithEachWholeSecond) {
    const char* key = "Fendral.Session.TotalLength";
    Launch launch(folder.Path);
    const auto storedAfter = [&](std::initializer_list<double> frames) {
        for (const double seconds : frames) launch.Frame(seconds);
        return launch.Data.GetFloat(key);
    };
    // 0.9 seconds make no whole second, so nothing is stored. 0.2 more give 1.1, which is stored.
    // At 1.6 the whole second is still 1, so the stored value lags behind the live one.
    EXPECT_FLOAT_EQ(storedAfter({0.3, 0.3, 0.3}), 0);
    EXPECT_FLOAT_EQ(storedAfter({0.2}), 1.1f);
    EXPECT_FLOAT_EQ(storedAfter({0.25, 0.25}), 1.1f);
    EXPECT_FLOAT_EQ(launch.Sessions().TotalSessionLength(), 1.6f);
    EXPECT_FLOAT_EQ(launch.Sessions().TotalSessionLengthFirstSession(), 1.6f);

    // After a year of play, the length of a frame must not be lost to rounding.
    launch.Data.SetFloat(key, 3e7f);
    SessionsService veteran(launch.Data, launch.Player);
    // Delta is still the 0.25 of the last frame, so 240 updates add 60. Near 3e7 floats lie 2
    // apart, and a sum kept in float would not move.
    for (int i = 0; i < 240; ++i) veteran.Update();
    EXPECT_FLOAT_EQ(veteran.TotalSessionLength(), 3e7f + 60);
}

TEST_F(HubTest, TimesThatCannotBeReadCountAsNotSet) {
    {
        // The block ends this store before Launch opens the same folder.
        Store store(folder.Path);
        for (const char* key : {"Fendral.App.Install", "Fendral.Session.LastSession"}) store.SetText(key, "yesterday");
    }
    Launch launch(folder.Path);
    EXPECT_EQ(launch.Hub().AppInstall, launch.Time.UtcNow());
    EXPECT_EQ(launch.Sessions().LastSessionStartTime(), FromTicks(0));
}

TEST_F(HubTest, AFrameHasItsOrderAndNothingRunsWhilePaused) {
    std::vector<std::string> told;
    Launch launch(folder.Path);
    launch.Hub().Updated.Connect(launch.App, [&] { told.push_back("updated"); });
    // Posted before the pause, the action must wait through the paused frame and then run ahead of
    // the listener, though it was added after it.
    The<MainThread>().Add([&] { told.push_back("action"); });

    The<AppPausedService>().SetPaused(true);
    launch.Frame();
    EXPECT_TRUE(told.empty());
    The<AppPausedService>().SetPaused(false);
    launch.Frame();
    EXPECT_EQ(told, (std::vector<std::string>{"action", "updated"}));
}

}  // namespace
