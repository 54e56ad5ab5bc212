/*
 * Checks the level timer in running maps: that it resumes after the player leaves, starts anew
 * after completion, and survives a restart of the game. One test pins down the exact frame in
 * which a last find still beats the timeout. The tests count in frames, 60 to a second, so the
 * numbers of frames matter as much as the values.
 */
#include "game/map/timer/level_timer.h"

#include "engine/device/device.h"
#include "game/level/navigation/going_home.h"
#include "game/map/level_timer_records.h"
#include "game/model/worlds/map_user_data.h"
#include "testing/map_test.h"
#include "testing/play_script.h"
#include "ui/modals/modal_service.h"

namespace {

using LevelTimerTest = MapTest;

TEST_F(LevelTimerTest, GoesOnAfterLeavingAndStartsAnewAfterCompletion) {
    struct Case {
        const char* Name;
        TimerType Type;
        float Full, PerSecond;
    };
    // The countdown starts at 100 and loses 1 a second; the stopwatch starts at 0 and gains 1.
    const Case cases[] = {{"countdown", TimerType::Countdown, 100, -1}, {"stopwatch", TimerType::Stopwatch, 0, 1}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Name);
        const auto seconds = [] { return Game().Get<LevelTimer>().Value; };
        std::optional<float> first;
        Subscriptions listeners;
        // Returns the time at which the timer starts. Its first tick may fall into the same frame.
        const auto enter = [&] {
            first.reset();
            Play(
                [&](GameModeData& mode) {
                    mode.HasTutorial = false;
                    mode.HasTimer = true;
                    mode.TimerType = c.Type;
                    // The listener hears every change of the timer, but value_or keeps the first
                    // value and ignores later ones.
                    listeners.On<Added<LevelTimer>>(Game(), [&] { first = first.value_or(seconds()); });
                },
                100);
            listeners.End();
            // If no timer started, -100 is far from every expected time, so the comparison fails.
            return first.value_or(-100);
        };
        EXPECT_NEAR(enter(), c.Full, 1);
        const float before = seconds();
        Frames(5 * 60);
        // Five seconds of frames take a countdown from 100 to 95, or a stopwatch from 0 to 5.
        EXPECT_EQ(seconds(), before + 5 * c.PerSecond);

        The<Device>().IsInFront = false;
        Frames(5 * 60);
        EXPECT_EQ(seconds(), before + 5 * c.PerSecond) << "while the player uses another window";
        The<Device>().IsInFront = true;

        // Pausing first keeps the timer at the value in left while the game goes home.
        PauseLevelTimer(true);
        const float left = seconds();
        GoBackHome();
        ASSERT_TRUE(game.RunUntil([] { return !IsPlayingMap(); }));
        EXPECT_NEAR(enter(), left, 1);

        GameContext& state = Game();
        const float atLastFind = seconds();
        for (const GameEntity item : state.Group(UncollectedItemsMatcher).Entities()) item.Set<Collected>(true);
        Frames(6 * 60);
        // Completion moves the reading to LevelTimerStoppedTime and leaves 0 in LevelTimer. The
        // checks below make sure that this 0 is not taken for a countdown that ran out.
        EXPECT_NEAR(state.Get<LevelTimerStoppedTime>().Value, atLastFind, 1);
        EXPECT_EQ(seconds(), 0);
        EXPECT_FALSE(state.Has<Timeout>() || IsFailed(*CurrentMap()));
        The<ModalService>().CloseAllPopups();
        EXPECT_NEAR(enter(), c.Full, 1);
        // Removes the saved time and the running timer, so that the next case does not resume from
        // this one.
        saved::TimeModeCountdown["park"].Delete();
        state.Remove<LevelTimer>();
    }
}

TEST_F(LevelTimerTest, TheLastFindCountsInTheFrameInWhichTheTimeRunsOutAndNoLater) {
    // 20 and 1 place the click after the frame of the timeout, 0 in that very frame.
    for (const int framesLate : {20, 1, 0}) {
        SCOPED_TRACE(framesLate);
        Play(
            [](GameModeData& mode) {
                mode.Type = GameMode::Time;
                mode.HasTimer = mode.AlwaysResetProgress = true;
                mode.HasTutorial = mode.HasAreaUnlockRequirements = mode.HasChest = false;
            },
            100);
        GameContext& state = Game();
        std::vector<GameEntity> items = state.Group(UncollectedItemsMatcher).Entities();
        const GameEntity last = items.back();
        items.pop_back();
        for (const GameEntity item : items) item.Set<Collected>(true);
        state.Replace(LevelTimer{2});
        // The tick to 1 gives a known frame to count from: the next tick, to 0, comes 60 frames
        // later.
        ASSERT_TRUE(game.RunUntil([&] { return state.Get<LevelTimer>().Value == 1; }));
        // With 0 the click is set after 59 frames and handled in the 60th, together with the last
        // tick. With 1 that tick has already happened.
        Frames(59 + framesLate);
        // The last item is clicked rather than marked Collected, so that the game itself decides
        // whether the find counts.
        last.Set<CollectableClicked>(true);
        Frames(2);
        EXPECT_EQ(state.Has<MapComplete>(), framesLate == 0);
        EXPECT_EQ(state.Has<Timeout>(), framesLate > 0);
        The<ModalService>().CloseAllPopups();
    }
}

TEST(LevelTimer, GoesOnAfterARestartOfTheGame) {
    // Both scripts run on this folder, so the second game finds what the first one saved. It
    // expects the same 474 again, and no timer on a map loaded without the Time mode.
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(R"(
        go-on
        expect map.timer null
        load-map park Time
        go-on
        wait 5
        expect map.timer 474
        quit)",
                           folder.Path));
    EXPECT_TRUE(PlayScript(R"(
        go-on
        load-map park Time
        wait 3
        expect map.timer 474
        load-map harbour
        expect map.timer null
        tap item any
        expect map.found 1)",
                           folder.Path));
}

}  // namespace
