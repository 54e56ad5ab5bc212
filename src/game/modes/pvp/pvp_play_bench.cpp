// A resting frame on a classic map, with and without the duel and its weekend.
#include <benchmark/benchmark.h>

#include "base/core/log.h"
#include "base/files/files.h"
#include "engine/frame/frame_times.h"
#include "testing/test_game.h"
#include "ui/modals/modal_queries.h"

// Plays an ordinary map until it rests and then times single frames, once with the duel switched
// off and once with it on and a weekend window that covers the whole week.
static void RestingFrameOnMap(benchmark::State& state, bool hasDuel) {
    SetLogLevel(LogLevel::Fatal);
    const TemporaryFolder folder;
    WriteFile(folder.Path / "remote.json",
              fmt::format(R"({{"TrovaraPvp_IsPvpEnabled": {}, "TrovaraPvp_PvpWeekendRequiredItemsToEnable": 0,
                              "TrovaraPvp_PvpWeekendStartEndDaysOfWeek": "{}"}})",
                          hasDuel, hasDuel ? "1;0:7;24" : ""));
    TestGame game(folder.Path);
    game.RunUntilPlaying();
    // The open window can bring up its announcement during these frames, so the popup is destroyed
    // before each one and the timed frames start with the map alone.
    for (int frame = 0; frame < 300; ++frame) {
        DestroyModal("PvpWeekendEnabledPopupView");
        game.Runs.Frame();
    }
    std::uint64_t allocations = 0;
    // Allocations are read after each frame and summed, so the counter is an average per frame.
    for (auto _ : state) {
        game.Runs.Frame();
        allocations += The<FrameTimes>().Allocations();
    }
    state.counters["allocations"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}
BENCHMARK_CAPTURE(RestingFrameOnMap, WithoutDuel, false)->Iterations(1200);
BENCHMARK_CAPTURE(RestingFrameOnMap, WithDuel, true)->Iterations(1200);
