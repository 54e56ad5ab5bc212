// What ads cost. A resting frame with ads loaded, the break bar and the banner should take at most 1.1 times that of an
// offline player and allocate nothing more. 200 sponsored objects should add at most a tenth to a panning frame, and
// 500 ads in a row should end with the memory of the first.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "base/core/log.h"
#include "engine/device/journal.h"
#include "engine/frame/frame_times.h"
#include "engine/scene/templates.h"
#include "game/map/camera/camera_service.h"
#include "services/ads/ad_service.h"
#include "testing/test_ads.h"
#include "testing/test_game.h"

namespace {

// The whole game, at rest on a new player's first map.
struct RestingGame {
    explicit RestingGame(bool hasAds, const std::string& remote = R"("Trovara_AdBreakConfigVersionAndroid": 2)") {
        SetLogLevel(LogLevel::Fatal);
        if (hasAds) EnableAllAds(Folder.Path, remote);
        Game.emplace(Folder.Path);
        Game->RunUntilPlaying();
        for (int frame = 0; frame < 600; ++frame) Game->Runs.Frame();
    }

    TemporaryFolder Folder;
    std::optional<TestGame> Game;
};

void RestingFrame(benchmark::State& state, bool hasAds) {
    RestingGame resting(hasAds);
    std::uint64_t allocations = 0;
    for (auto _ : state) {
        resting.Game->Runs.Frame();
        allocations += The<FrameTimes>().Allocations();
    }
    state.counters["allocations"] = static_cast<double>(allocations);
}

// Both runs have the same 200 signs, but only one counts their sightings.
void PanningFrame(benchmark::State& state, bool isCounted) {
    RestingGame resting(true, isCounted ? "" : R"("EnvironmentImpressionTracker_IsEnabled": false)");
    for (int pair = 0; pair < 100; ++pair) {
        const Vec2 at{static_cast<float>(pair % 10) - 5, static_cast<float>(pair / 10) - 5};
        The<Templates>().Make("SunnySipSigns").SetLocalPosition(SeenByPlayer().Centre() + at);
    }
    const Vec2 centre = SeenByPlayer().Centre();
    float angle = 0;
    for (auto _ : state) {
        angle += 0.02f;
        PlaceCamera(centre + Vec2{std::cos(angle), std::sin(angle)} * 2);
        resting.Game->Runs.Frame();
    }
}

// Without the journal, which grows until it holds a fixed number of lines.
double BytesInUse() {
    const auto blockSize = [](const void* block) {
        return malloc_usable_size(const_cast<void*>(block)) + sizeof(std::size_t);  // with the allocator's header
    };
    const std::vector<std::string>& lines = The<Journal>().Lines();
    std::size_t journal = blockSize(lines.data());
    for (const std::string& line : lines) {
        if (line.capacity() > std::string().capacity()) journal += blockSize(line.data());
    }
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd - journal);
}

void AdsInARow(benchmark::State& state) {
    RestingGame resting(true, R"("AdFreeSkips": 0)");
    Scope life{"bench"};
    const auto show = [&](int count) {
        for (int ad = 0; ad < count; ++ad) {
            resting.Game->RunUntil([] { return The<AdService>().CanShowInterstitial(); });
            const Task<bool> shown = The<AdService>().ShowInterstitial(life, {"bench", "", ""});
            resting.Game->RunUntil([&] { return !shown.IsRunning(); });
        }
        return BytesInUse();
    };
    const double afterFirst = show(1);
    double after100 = 0, after500 = 0;
    for (auto _ : state) {
        after100 = show(99);
        after500 = show(400);
    }
    state.counters["growth_1_to_100"] = after100 - afterFirst;
    state.counters["growth_100_to_500"] = after500 - after100;
    state.counters["bytes_after_first"] = afterFirst;
    state.counters["bytes_after_500"] = after500;
    state.counters["shown"] = The<AdService>().TotalInterstitials();
}

BENCHMARK_CAPTURE(RestingFrame, offline, false)->Name("ads/resting frame/offline")->Iterations(3000);
BENCHMARK_CAPTURE(RestingFrame, ads, true)->Name("ads/resting frame/with ads")->Iterations(3000);
BENCHMARK_CAPTURE(PanningFrame, plain, false)->Name("ads/panning frame/not counted")->Iterations(3000);
BENCHMARK_CAPTURE(PanningFrame, counted, true)->Name("ads/panning frame/200 sponsored")->Iterations(3000);
BENCHMARK(AdsInARow)->Name("ads/500 in a row")->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
