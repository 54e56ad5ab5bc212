/*
 * Plays a map without a tutorial and checks which of the two counters grows in each situation.
 * Each step sets one condition, measures three seconds of frames, and lifts that condition before
 * the next step.
 */
#include "app/hub/app_paused_service.h"
#include "game/level/navigation/going_home.h"
#include "game/map/device_time/device_time.h"
#include "game/map/sessions/interruption_records.h"
#include "game/map/sessions/session_records.h"
#include "game/model/modes/game_mode_data.h"
#include "testing/map_test.h"

TEST_F(MapTest, OnlySecondsOfRealPlayAreCounted) {
    Play([](GameModeData& mode) { mode.HasTutorial = false; });
    GameContext& state = Game();
    const auto counts = [&] {
        // Either record may be absent, which counts as zero here.
        const SecondsOnGamePlay* onMap = state.Find<SecondsOnGamePlay>();
        const SecondsOnMainMenu* atHome = state.Find<SecondsOnMainMenu>();
        return std::pair(onMap ? onMap->Seconds : 0, atHome ? atHome->Seconds : 0);
    };
    // What three seconds add to the counters of the map and of the home screen.
    const auto counted = [&] {
        // Two frames let a change take effect before the first reading.
        Frames(2);
        const auto before = counts();
        Frames(3 * 60);
        return fmt::format("{} {}", counts().first - before.first, counts().second - before.second);
    };
    state.Replace(ActiveBooster{});
    EXPECT_EQ(counted(), "3 0");
    state.Remove<ActiveBooster>();

    // Seconds of play must not follow the device clock, or an hour set back would stop or reduce
    // them.
    AddToDeviceTime(-std::chrono::hours(1));
    EXPECT_EQ(counted(), "3 0") << "with the clock set back";

    state.Set<CompassTutorialActive>(true);
    EXPECT_EQ(counted(), "0 0");
    state.Set<CompassTutorialActive>(false);

    The<AppPausedService>().SetShowingAd(true);
    EXPECT_EQ(counted(), "0 0");
    The<AppPausedService>().SetShowingAd(false);

    // The way home takes some frames, so measuring waits until the map is left.
    GoBackHome();
    ASSERT_TRUE(game.RunUntil([] { return !IsPlayingMap(); }));
    EXPECT_EQ(counted(), "0 3");
}
