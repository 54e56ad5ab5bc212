// A frame of a long climb beside one of a short climb, and a resting frame with and without frenzy and race.
#include <benchmark/benchmark.h>

#include "base/core/log.h"
#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "engine/frame/frame_times.h"
#include "game/liveops/hunt_race/hunt_race_service.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"

namespace {

struct GameOnMap {
    // The remote file must exist before the game is created from the folder, hence the optional.
    // Popups and screens opened by the start or the unlock are closed, and 240 more frames let the
    // game settle before anything is measured.
    explicit GameOnMap(bool hasRaces) {
        SetLogLevel(LogLevel::Fatal);
        WriteFile(Folder.Path / "remote.json",
                  fmt::format(R"({{"TrovaraHuntFrenzy_IsHuntFrenzyFeatureEnabled": {}}})", hasRaces));
        Game.emplace(Folder.Path);
        Game->RunUntilPlaying();
        if (hasRaces) HuntRaceLeaderboardService::UnlockLeaderboardFeature();
        Run(60);
        The<ModalService>().CloseAllPopups();
        The<ModalService>().CloseAllScreens();
        Run(240);
    }

    void Run(int frames) {
        for (int i = 0; i < frames; ++i) Game->Runs.Frame();
    }

    // Declared before the game, so the folder is destroyed after it.
    TemporaryFolder Folder;
    std::optional<TestGame> Game;
};

// Reports allocations per frame: the sum over the run divided by its iterations.
void RestingFrameBesideRaces(benchmark::State& state, bool hasRaces) {
    GameOnMap game(hasRaces);
    std::uint64_t allocations = 0;
    for (auto _ : state) {
        game.Run(1);
        allocations += The<FrameTimes>().Allocations();
    }
    state.counters["allocations"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}
BENCHMARK_CAPTURE(RestingFrameBesideRaces, Without, false)->Iterations(1200);
BENCHMARK_CAPTURE(RestingFrameBesideRaces, With, true)->Iterations(1200);

// The frames of the fast part, once the popup has opened.
void FrameOfAClimb(benchmark::State& state) {
    GameOnMap game(true);
    // Sets the climb directly, so its length doesn't depend on finds or on the board drawn at the
    // unlock.
    Game().Replace(LeaderboardRankIncreaseAmount{static_cast<int>(state.range(0))});
    HuntRaceLeaderboardService::ShowLeaderboardRankPopup();
    game.Run(25);
    for (auto _ : state) game.Run(1);
}
// The iterations are fixed because the climb ends by itself; a freely chosen number could measure
// a popup at rest.
BENCHMARK(FrameOfAClimb)->Arg(20)->Arg(2000)->Iterations(70)->Unit(benchmark::kMicrosecond);

}  // namespace
