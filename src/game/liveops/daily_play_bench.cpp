// A resting frame on a map with and without the daily features and the events, and showing a month of the calendar.
#include <benchmark/benchmark.h>

#include "base/core/log.h"
#include "base/files/files.h"
#include "engine/frame/frame_times.h"
#include "game/economy/chests/progress_chest.h"
#include "game/level/navigation/going_home.h"
#include "game/liveops/collections/collections.h"
#include "game/modes/wanted/wanted.h"
#include "testing/test_game.h"

namespace {

constexpr const char* OpenEverything = R"(
    "TrovaraDailyCollections_UnlockItemsCollected": 0, "TrovaraDailyCollections_UnlockItemsCollectedForExistingUser": 0,
    "TrovaraDailyCollections_ItemsToCollectForNextQuest": 0, "TrovaraEvents_EventsUnlockMapsCountRequirement": 0)";

struct GameOnMap {
    explicit GameOnMap(bool hasDailies) {
        SetLogLevel(LogLevel::Fatal);
        WriteFile(Folder.Path / "remote.json",
                  fmt::format(R"({{"Trovara_ProgressChestUnlockCollectableCountRequirement": {},
                                  "Trovara_StuckUserTestGroup": {:d}, "Trovara_DailyUnlockMapsCountRequirement": {},
                                  "TrovaraWelcomeBack_IsEnabled": false, {}}})",
                              hasDailies ? 0 : 1000, hasDailies, hasDailies ? 0 : 9,
                              hasDailies ? OpenEverything : R"("Wanted_IsEnabled": false)"));
        Game.emplace(Folder.Path);
        Game->RunUntilPlaying();
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) Game->Runs.Frame();
    }

    TemporaryFolder Folder;
    std::optional<TestGame> Game;
};

void RestingFrameOnMap(benchmark::State& state, bool hasDailies) {
    GameOnMap game(hasDailies);
    // In a season three events run, and a ticket is on its way.
    The<Clock>().SetDeviceTime(std::chrono::sys_days(std::chrono::year(2027) / 5 / 2));
    // A resting chest is the dearest state, because it counts down.
    while (hasDailies && CurrentChestState() != ProgressChestState::Cooldown) ConsumeProgressChest();
    if (hasDailies) {
        Game().Set<CollectionsActivated>(true);
        WantedService::TryStartNextWantedQuest();
    }
    game.Run(900);  // until the launch banner has left
    std::uint64_t allocations = 0;
    for (auto _ : state) {
        game.Run(1);
        allocations += The<FrameTimes>().Allocations();
    }
    state.counters["allocations"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}
BENCHMARK_CAPTURE(RestingFrameOnMap, WithoutDailies, false)->Iterations(1200);
BENCHMARK_CAPTURE(RestingFrameOnMap, WithDailies, true)->Iterations(1200);

// The page with 31 cards, in the year that is given.
void ShowCalendarMonth(benchmark::State& state) {
    GameOnMap game(true);
    The<Clock>().SetDeviceTime(std::chrono::sys_days(std::chrono::year(static_cast<int>(state.range(0))) / 1 / 31));
    GoBackHome(UiTab::Daily);
    game.Run(120);
    for (auto _ : state) {
        GoBackHome(UiTab::Daily);
        game.Run(1);
    }
}
BENCHMARK(ShowCalendarMonth)->Arg(2027)->Arg(2127)->Iterations(30)->Unit(benchmark::kMillisecond);

}  // namespace
