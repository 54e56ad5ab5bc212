// A resting frame on a classic map, with and without all four competitions: frenzy, hunt race, duel and SkelvarFest.
#include <benchmark/benchmark.h>

#include "base/core/log.h"
#include "base/files/files.h"
#include "engine/frame/frame_times.h"
#include "game/liveops/hunt_race/hunt_race_service.h"
#include "game/liveops/skelvar_fest/fest_service.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"

static void RestingFrameBesideRivals(benchmark::State& state, bool hasRivals) {
    SetLogLevel(LogLevel::Fatal);
    const TemporaryFolder folder;
    // Doubled braces are literal and each {0} becomes true or false, so one flag switches the
    // three settings together.
    WriteFile(folder.Path / "remote.json",
              fmt::format(R"({{"TrovaraHuntFrenzy_IsHuntFrenzyFeatureEnabled": {0}, "TrovaraPvp_IsPvpEnabled": {0},
                              "SkelvarFest_IsEnabled": {0}}})",
                          hasRivals));
    TestGame game(folder.Path);
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) game.Runs.Frame();
    };
    game.RunUntilPlaying();
    if (hasRivals) {
        HuntRaceLeaderboardService::UnlockLeaderboardFeature();
        SkelvarFestService::SetUserDataIsSkelvarFestUnlocked(true);
    }
    // Gives popups that the unlocks bring up time to appear. They are closed next, and 240 further
    // frames let the closing settle, so neither is measured.
    run(60);
    The<ModalService>().CloseAllPopups();
    The<ModalService>().CloseAllScreens();
    run(240);

    std::uint64_t allocations = 0;
    for (auto _ : state) {
        game.Runs.Frame();
        allocations += The<FrameTimes>().Allocations();
    }
    // The mean for one frame: 2400 allocations in 1200 frames give 2.
    state.counters["allocations"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}
// A fixed number of frames, so both cases measure the same stretch of play.
BENCHMARK_CAPTURE(RestingFrameBesideRivals, Without, false)->Iterations(1200);
BENCHMARK_CAPTURE(RestingFrameBesideRivals, WithAllFour, true)->Iterations(1200);
