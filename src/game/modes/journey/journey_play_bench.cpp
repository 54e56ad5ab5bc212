// A frame of a day in which all three customers wait. Its floor is "map/resting".
#include <benchmark/benchmark.h>

#include <algorithm>

#include "app/systems/game_state_service.h"
#include "base/core/log.h"
#include "ecs/contexts.h"
#include "engine/frame/frame_times.h"
#include "game/map/map_records.h"
#include "game/modes/journey/day_flow.h"
#include "game/modes/journey/journey_service.h"
#include "game/modes/journey/orders.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"

namespace {

// An empty range satisfies all_of, so without the first test the wait would end before any slot
// exists.
bool AreAllWaiting() {
    const std::vector<GameEntity> slots = Game().Group(JourneyOrdersMatcher).Entities();
    return !slots.empty() && std::ranges::all_of(slots, [](GameEntity slot) {
        return slot.Get<JourneyOrder>().OrderStatus == JourneyOrderStatus::WaitingForOrder;
    });
}

void WaitingCustomers(benchmark::State& state) {
    // Keeps log lines below Fatal from adding their cost to the measured frames.
    SetLogLevel(LogLevel::Fatal);
    const TemporaryFolder data;
    TestGame game(data.Path);
    game.RunUntil([] {
        return Maybe<GameStateService>() && The<GameStateService>().IsGameReady() && Game().Has<MapPopulated>();
    });
    JourneyModeService::UnlockJourneyMode();
    JourneyModeService::LoadNextJourneyMap();
    const bool areWaiting = game.RunUntil([] {
        // The day opens with popups that hold up its start, so they are closed again at every step
        // of the wait.
        The<ModalService>().CloseAllPopups();
        The<ModalService>().CloseAllScreens();
        return AreAllWaiting();
    });
    if (!areWaiting) return state.SkipWithError("the customers did not come");
    // Two seconds at 60 frames each let the arrival of the customers settle before measuring
    // begins.
    for (int frame = 0; frame < 120; ++frame) game.Runs.Frame();

    double allocatingFrames = 0;
    for (auto _ : state) {
        game.Runs.Frame();
        // Adds one for a frame with allocations, however many it makes.
        allocatingFrames += The<FrameTimes>().Allocations() > 0;
    }
    // With 20 such frames among 1200, the counter shows 60 * 20 / 1200 = 1.
    state.counters["allocating frames a second"] = 60 * allocatingFrames / static_cast<double>(state.iterations());
}

// Twenty seconds of the game, which is less than anybody's patience on the first day.
BENCHMARK(WaitingCustomers)->Name("journey/all customers waiting")->Iterations(1200);

}  // namespace
