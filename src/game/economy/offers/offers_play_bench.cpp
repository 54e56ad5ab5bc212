// A resting second on a map, without offers and with the buttons of all of them counting down.
#include <benchmark/benchmark.h>

#include "base/core/log.h"
#include "base/files/files.h"
#include "engine/frame/frame_times.h"
#include "engine/store/store.h"
#include "game/economy/automatic_popups/automatic_popups.h"
#include "game/economy/offers/expirable_offers.h"
#include "game/map/sessions/interruption_records.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"

namespace {

// Turns frames into seconds: one iteration of the benchmark is 60 frames, and the warm-up before
// it is 10 * 60 = 600.
constexpr int FramesPerSecond = 60;

void RestingWithOffers(benchmark::State& state) {
    SetLogLevel(LogLevel::Fatal);
    const bool hasOffers = state.range(0) != 0;
    const TemporaryFolder data;
    // The remote values and the save are written before TestGame opens the folder, so that the
    // game loads with them.
    if (hasOffers) {
        WriteFile(data.Path / "remote.json", R"({"TrovaraTimeLimitedOffer_BlackFridayStartDate": "01/01/2099"})");
        Store saved(data.Path);
        saved.SetInt("Game.Trovara.Compass.TutorialComplete", 1);
        saved.SetInt("Game.Trovara.TimeLimitedOffer.OfferSeen.black_friday", 1);
    }
    TestGame game(data.Path);
    game.RunUntilPlaying();
    The<ModalService>().CloseAllScreens();
    if (hasOffers) {
        for (const auto type : ExpirableOfferTypes) SpecialOffersGeneralService::StartExpirableOffer(type);
    }
    // Ten seconds of frames that are not measured. Each one drops the waiting popups and the
    // active tutorial again, because either may come back while the offers start, and would then
    // cover the resting map in the measured part.
    for (int frame = 0; frame < 10 * FramesPerSecond; ++frame) {
        DropWaitingOffer(StarterPackPopup);
        DropWaitingOffer(ExpirableOfferPopup);
        Game().RemoveIfPresent<ActiveTutorial>();
        game.Runs.Frame();
    }

    std::uint64_t allocations = 0;
    for (auto _ : state) {
        for (int frame = 0; frame < FramesPerSecond; ++frame) {
            game.Runs.Frame();
            allocations += The<FrameTimes>().Allocations();
        }
    }
    state.counters["buttons"] = ShownOfferButtonsCount();
    // The sum covers all iterations, and one iteration is a second of 60 frames, so dividing by
    // their number gives a second's worth.
    state.counters["allocations a second"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}

// The argument becomes `hasOffers`: 0 measures the map alone, 1 with the offers.
BENCHMARK(RestingWithOffers)
    ->Name("offers/a resting second, offers running")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(20)
    ->Unit(benchmark::kMillisecond);

}  // namespace
