// Resting frames with and without a running pass, and the scrolling of its track beside that of the store.
#include <benchmark/benchmark.h>

#include "base/core/log.h"
#include "base/files/temporary_folder.h"
#include "engine/frame/frame_times.h"

#include "game/level/navigation/going_home.h"
#include "game/liveops/battle_pass/battle_pass_season.h"
#include "game/liveops/farm_pass/farm_pass_feature.h"
#include "game/map/map_records.h"
#include "game/map/sessions/interruption_records.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/views/create_view.h"
#include "ui/views/ui_view.h"

namespace {

constexpr int FramesPerSecond = 60;

// Runs frames until nothing moves or covers the game any more.
void Settle(TestGame& game) {
    // Runs the full 6 × 60 = 360 frames and does not stop early. Popups can follow one another, so
    // they are closed before each frame.
    for (int frame = 0; frame < 6 * FramesPerSecond; ++frame) {
        The<ModalService>().CloseAllPopups();
        Game().RemoveIfPresent<ActiveTutorial>();
        game.Runs.Frame();
    }
}

void Start(TestGame& game, bool hasPass) {
    game.RunUntilPlaying();
    The<ModalService>().CloseAllScreens();
    // Set with and without a pass, so that the two runs differ only in whether the season is
    // started.
    Game().Replace(TotalCollectedItemsInAllMaps{200});
    if (hasPass) BattlePassService::TryStart(FarmPass());
    Settle(game);
}

void Resting(benchmark::State& state, bool isAtHome) {
    // Keeps the writing of log lines out of the measured time.
    SetLogLevel(LogLevel::Fatal);
    // Declared before the game, so that the folder is removed after the game has shut down.
    const TemporaryFolder data;
    TestGame game(data.Path);
    Start(game, state.range(0) != 0);
    if (isAtHome) {
        GoBackHome(UiTab::Home, {});
        Settle(game);
    }

    std::uint64_t allocations = 0;
    for (auto _ : state) {
        for (int frame = 0; frame < FramesPerSecond; ++frame) {
            game.Runs.Frame();
            // Added up after each frame. One iteration is 60 frames, so the sum divided by the
            // iterations is the number for one second.
            allocations += The<FrameTimes>().Allocations();
        }
    }
    // Reads 1 or 0 and shows in the results whether the run really had the button.
    state.counters["button"] = IsFarmPassButtonShown();
    state.counters["allocations a second"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}

// The first widget below this one that scrolls vertically.
Widget ScrollViewIn(Widget widget) {
    // Scrolls to the end and reads the position back: a widget that cannot scroll stays at 0. The
    // widget that is found is left at its end.
    widget.SetScroll({0, 1});
    if (widget.Scroll().Y > 0) return widget;
    for (int index = 0; index < widget.ChildCount(); ++index) {
        if (const Widget found = ScrollViewIn(widget.Child(index))) return found;
    }
    return {};
}

void Scrolling(benchmark::State& state, bool isTrack) {
    SetLogLevel(LogLevel::Fatal);
    const TemporaryFolder data;
    TestGame game(data.Path);
    Start(game, true);
    const GameEntity screen =
        isTrack ? CreateGameScreen("FarmPassMainScreen", BattlePassBridge{FarmPass()}) : OpenModal("StorePopup");
    // Three seconds for the screen to open and build its content before it is searched.
    for (int frame = 0; frame < 3 * FramesPerSecond; ++frame) game.Runs.Frame();
    const UiView* view = ViewOf<UiView>(screen);
    const Widget scrollView = view ? ScrollViewIn(view->Root()) : Widget();
    // Without a scrolling widget the run is reported as an error, since its frames would measure a
    // resting screen.
    if (!scrollView) return state.SkipWithError("nothing scrolls");

    constexpr int FramesPerSweep = 120;
    for (int frame = 0; auto _ : state) {
        // Moves from 0 to 119/120 in 120 frames and then jumps back to 0; frame 60 stands at 0.5.
        // The 600 iterations make five sweeps.
        scrollView.SetScroll({0, static_cast<float>(frame++ % FramesPerSweep) / FramesPerSweep});
        game.Runs.Frame();
    }
}

// The argument says whether a pass runs: 0 is the floor against which 1 is read.
BENCHMARK_CAPTURE(Resting, map, false)
    ->Name("pass/a resting second on a map, pass running")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(20);
BENCHMARK_CAPTURE(Resting, home, true)
    ->Name("pass/a resting second at home, pass running")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(20);
BENCHMARK_CAPTURE(Scrolling, store, false)->Name("pass/a scrolling frame of the store (floor)")->Iterations(600);
BENCHMARK_CAPTURE(Scrolling, track, true)->Name("pass/a scrolling frame of the track")->Iterations(600);

}  // namespace
