// Packing the jumble's board beside one refill, and a resting frame of it beside one in which it wobbles.
// Also what a long run leaves behind.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "base/core/log.h"
#include "engine/frame/frame_times.h"
#include "engine/input/input.h"
#include "engine/scene/objects.h"
#include "game/map/map_service.h"
#include "game/model/items/items.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/jumble/jumble_service.h"
#include "game/modes/jumble/level_generator_jumble.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"
#include "ui/views/view_records.h"

using namespace JumbleService;

namespace {

// Starts a test game and runs it until the jumble can be searched. The tutorial is marked complete
// before the map is requested, so that it does not stand in the way. If the search does not begin,
// the benchmark fails instead of measuring something else.
struct GameOnBoard {
    GameOnBoard() {
        SetLogLevel(LogLevel::Fatal);
        Running.RunUntilPlaying();
        SetTutorialComplete(*Settings().JumbleMode);
        RequestMap(*JumbleMap(), "bench", "bench");
        if (!Running.RunUntil(IsSearching)) Fail("the jumble does not start");
    }

    // Must stay above Running, which is built from its path. Members are destroyed in reverse
    // order, so the folder also outlives the game.
    const TemporaryFolder Folder;
    TestGame Running{Folder.Path};
};

void JumblePackBoard(benchmark::State& state) {
    const GameOnBoard board;
    const std::vector<const ItemData*> items = AllItems(*JumbleMap()->ItemsRef);
    // Each pass uses a new generator, so no state of one carries over to the next board.
    for (auto _ : state) benchmark::DoNotOptimize(LevelGeneratorJumble().PackBoard(items));
}
BENCHMARK(JumblePackBoard)->Iterations(200);

void JumbleRefill(benchmark::State& state) {
    const GameOnBoard board;
    const std::vector<const ItemData*> items = AllItems(*JumbleMap()->ItemsRef);
    // The hole and the replaced item stay the same for all passes, which keeps the refills
    // comparable. The item list must not be empty.
    const Rect hole = Rect::Around({}, {1.2f, 1.2f});
    for (auto _ : state) benchmark::DoNotOptimize(LevelGeneratorJumble().ReplaceItem(hole, *items.front(), items));
}
BENCHMARK(JumbleRefill)->Iterations(200);

// The finger goes down once before the loop and is never lifted, so the dragged case stays one
// long drag.
void JumbleFrame(benchmark::State& state, bool isDragged) {
    GameOnBoard board;
    if (isDragged) The<Input>().Press(0, Vec2{300, 1000});
    int frame = 0;
    std::uint64_t allocations = 0;
    for (auto _ : state) {
        // Moves x from 310 up to 690 in steps of 10, then back to 300 on each 40th frame. The 600
        // frames hold 15 such sweeps.
        if (isDragged) The<Input>().Move(0, Vec2{300 + static_cast<float>(++frame % 40) * 10, 1000});
        board.Running.Runs.Frame();
        allocations += The<FrameTimes>().Allocations();
    }
    // An average per frame: 1200 allocations over 600 frames give 2.
    state.counters["allocations"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}
BENCHMARK_CAPTURE(JumbleFrame, Resting, false)->Iterations(600);
BENCHMARK_CAPTURE(JumbleFrame, Wobbling, true)->Iterations(600);

// Finds what is asked for and skips the popups.
void PlayUntilStage(TestGame& game, int stage) {
    GameContext& context = Game();
    // Runs once a frame until it returns true. It clicks at most one item per call and then
    // returns false, so the game can handle the find before the next look.
    const auto playOneFrame = [&] {
        for (const GameEntity popup : context.Group(Any<JumbleUIStageCompleted, JumbleUIStepCompleted>())) {
            popup.Set<Destroyed>(true);
        }
        The<ModalService>().CloseAllPopups();  // announcements of other features
        if (!IsSearching()) return false;
        // Comes after the check for searching, so a stage counts as reached only once it can be
        // played. An empty index compares as less than any number and keeps the game running.
        if (TryGetCurrentStageIndex() >= stage) return true;
        const std::vector<GameEntity> items = context.Group(UncollectedJumbleItemsMatcher).Entities();
        const auto asked = std::ranges::find_if(items, IsRequiredItem);
        if (asked != items.end()) asked->Set<CollectableClicked>(true);
        return false;
    };
    if (!game.RunUntil(playOneFrame)) Fail("stage {} is not reached", stage);
}

// Boards differ in their number of items, so the items are counted apart. The finds also unlock other features, which
// then keep about twenty entities of their own.
void JumbleFiftyStages(benchmark::State& state) {
    GameOnBoard board;
    const GameContext& context = Game();
    for (auto _ : state) {
        for (int stage = 1; stage <= 50; ++stage) {
            PlayUntilStage(board.Running, stage);
            // Two samples of the same run, early and late. What grows between them, items aside,
            // has been left behind.
            if (stage != 5 && stage != 50) continue;
            for (int frame = 0; frame < 240; ++frame) board.Running.Runs.Frame();  // until the taps' marks have gone
            const std::vector<GameEntity> all = context.Entities();
            const auto views = std::ranges::count_if(all, [](GameEntity entity) { return entity.Has<Asset>(); });
            const double items = static_cast<double>(context.Group(JumbleItemsMatcher).Count());
            state.counters[fmt::format("after {}: items", stage)] = items;
            state.counters[fmt::format("after {}: other entities", stage)] = static_cast<double>(all.size()) - items;
            // Takes off all items, which relies on each of them having a view of its own.
            state.counters[fmt::format("after {}: other views", stage)] = static_cast<double>(views) - items;
            state.counters[fmt::format("after {}: objects", stage)] = The<Objects>().Count();
        }
    }
}
// One pass only: the game is not restarted inside the loop, so a second pass would find its stages
// already reached and overwrite the early sample with a late one.
BENCHMARK(JumbleFiftyStages)->Iterations(1);

}  // namespace
