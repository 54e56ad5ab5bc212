// Packing the jumble's board beside one refill, and a resting frame of it beside one in which it wobbles.
#include <benchmark/benchmark.h>

#include "base/core/log.h"
#include "engine/frame/frame_times.h"
#include "engine/input/input.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/items/items.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/jumble/jumble_service.h"
#include "game/modes/jumble/level_generator_jumble.h"
#include "testing/test_game.h"

using namespace JumbleService;

namespace {

struct GameOnBoard {
    GameOnBoard() {
        SetLogLevel(LogLevel::Fatal);
        Game.RunUntil([] { return Maybe<GameContext>() && The<GameContext>().Has<MapPopulated>(); });
        SetTutorialComplete(*Settings().JumbleMode);
        RequestMap(*JumbleMap(), "bench", "bench");
        if (!Game.RunUntil(IsSearching)) Fail("the jumble does not start");
    }

    const TemporaryFolder Folder;
    TestGame Game{Folder.Path};
};

void JumblePackBoard(benchmark::State& state) {
    const GameOnBoard board;
    const std::vector<const ItemData*> items = AllItems(*JumbleMap()->ItemsRef);
    for (auto _ : state) benchmark::DoNotOptimize(LevelGeneratorJumble().PackBoard(items));
}
BENCHMARK(JumblePackBoard)->Iterations(200);

void JumbleRefill(benchmark::State& state) {
    const GameOnBoard board;
    const std::vector<const ItemData*> items = AllItems(*JumbleMap()->ItemsRef);
    const Rect hole = Rect::Around({}, {1.2f, 1.2f});
    for (auto _ : state) benchmark::DoNotOptimize(LevelGeneratorJumble().ReplaceItem(hole, items));
}
BENCHMARK(JumbleRefill)->Iterations(200);

void JumbleFrame(benchmark::State& state, bool isDragged) {
    GameOnBoard board;
    if (isDragged) The<Input>().Press(0, Vec2{300, 1000});
    int frame = 0;
    std::uint64_t allocations = 0;
    for (auto _ : state) {
        if (isDragged) The<Input>().Move(0, Vec2{300 + static_cast<float>(++frame % 40) * 10, 1000});
        board.Game.Runs.Frame();
        allocations += The<FrameTimes>().Allocations();
    }
    state.counters["allocations"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}
BENCHMARK_CAPTURE(JumbleFrame, Resting, false)->Iterations(600);
BENCHMARK_CAPTURE(JumbleFrame, Wobbling, true)->Iterations(600);

}  // namespace
