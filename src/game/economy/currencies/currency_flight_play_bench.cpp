// Frames of a map with a purse, at rest and while 30 coins fly into it.
#include <benchmark/benchmark.h>

#include "base/core/log.h"
#include "engine/canvas/canvas.h"
#include "engine/frame/frame_times.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"
#include "testing/test_game.h"

namespace {

constexpr int FramesPerFlight = 120;

void CoinFlight(benchmark::State& state) {
    SetLogLevel(LogLevel::Fatal);
    const TemporaryFolder data;
    TestGame game(data.Path);
    game.RunUntilPlaying();
    The<Interface>().Canvases().back()->Make("TrovaraCurrencyBalanceLabelView");
    const int coins = static_cast<int>(state.range(0));
    std::uint64_t allocations = 0;
    const auto fly = [&] {
        if (coins > 0)
            The<CurrenciesService>().CollectCurrencyAtPosition(FlyingCurrencyOrigin{{540, 600}}, coins, MainCurrency(),
                                                               {});
        for (int frame = 0; frame < FramesPerFlight; ++frame) {
            game.Runs.Frame();
            allocations += The<FrameTimes>().Allocations();
        }
    };
    fly();
    fly();
    allocations = 0;
    for (auto _ : state) fly();
    state.SetItemsProcessed(state.iterations() * FramesPerFlight);
    state.counters["allocations a flight"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}

BENCHMARK(CoinFlight)->Name("coins/two seconds with a flight of")->Arg(0)->Arg(30)->Unit(benchmark::kMillisecond);

}  // namespace
