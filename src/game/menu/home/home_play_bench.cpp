// The home screen with everything open: a frame at rest, and a frame while a finger scrolls.
#include <benchmark/benchmark.h>

#include "app/data/wallet.h"
#include "base/core/log.h"
#include "engine/frame/frame_times.h"
#include "engine/input/input.h"
#include "game/level/navigation/going_home.h"
#include "game/map/map_records.h"
#include "game/model/progression/progression_records.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"

namespace {

struct GameAtHome {
    explicit GameAtHome(UiTab tab) {
        SetLogLevel(LogLevel::Fatal);
        Game.emplace(Folder.Path);
        Game->RunUntil([] { return Maybe<Wallet>() && The<GameContext>().Has<MapPopulated>(); });
        The<AppContext>().Set<AllMapsUnlockedCheat>(true);
        GoBackHome(tab);
        for (int i = 0; i < 240; ++i) {
            Game->Runs.Frame();
            The<ModalService>().CloseAllPopups();
        }
    }

    TemporaryFolder Folder;
    std::optional<TestGame> Game;
};

void HomeFrame(benchmark::State& state, UiTab tab, bool scrolls) {
    GameAtHome home(tab);
    int frame = 0;
    const auto step = [&] {
        const Vec2 at{540, 500 + static_cast<float>(std::abs(frame % 200 - 100)) * 8};
        if (scrolls) frame == 0 ? The<Input>().Press(0, at) : The<Input>().Move(0, at);
        ++frame;
        home.Game->Runs.Frame();
    };
    while (frame < 200) step();  // the first pass loads pictures and grows buffers

    std::uint64_t allocations = 0;
    for (auto _ : state) {
        step();
        allocations += The<FrameTimes>().Allocations();
    }
    state.counters["allocations"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}
BENCHMARK_CAPTURE(HomeFrame, WorldsAtRest, UiTab::Home, false)->Iterations(600);
BENCHMARK_CAPTURE(HomeFrame, WorldsScrolling, UiTab::Home, true)->Iterations(600);
BENCHMARK_CAPTURE(HomeFrame, ChallengesAtRest, UiTab::Challenges, false)->Iterations(600);
BENCHMARK_CAPTURE(HomeFrame, ChallengesScrolling, UiTab::Challenges, true)->Iterations(600);

}  // namespace
