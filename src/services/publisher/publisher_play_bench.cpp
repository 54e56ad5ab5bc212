// What the publisher's client costs: a resting frame beside that of an offline player (the aim is at most 1.05 times,
// and no more allocations), and one event beside dumping and signing the same JSON directly (at most 3 times).
#include <benchmark/benchmark.h>

#include "base/core/log.h"
#include "engine/frame/frame_times.h"
#include "engine/network/encoding.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/test_publisher.h"
#include "testing/test_game.h"

namespace {

// The whole game, at rest on a new player's first map.
struct RestingGame {
    explicit RestingGame(bool isOnline) {
        SetLogLevel(LogLevel::Fatal);
        if (isOnline) Server.WriteSettings(Folder.Path);
        Game.emplace(Folder.Path);
        Game->RunUntilPlaying();
        for (int frame = 0; frame < 600; ++frame) Game->Runs.Frame();
        Deliver();
    }
    void Deliver() {
        Game->RunUntil([] { return The<OrrivantCore>().IsIdle(); });
    }

    TemporaryFolder Folder;
    TestPublisher Server;
    std::optional<TestGame> Game;
};

void RestingFrame(benchmark::State& state, bool isOnline) {
    RestingGame resting(isOnline);
    std::uint64_t allocations = 0;
    for (auto _ : state) {
        resting.Game->Runs.Frame();
        allocations += The<FrameTimes>().Allocations();
    }
    state.counters["allocations"] = static_cast<double>(allocations);
}

void RecordEvent() {
    Orrivant::Event("bench", 12, Params().Set("source", "shop").Set("coins", 250).Set("price", 1.99));
}

// One event as the server gets it.
TestPublisher::Request SampleEvent(RestingGame& resting) {
    RecordEvent();
    resting.Deliver();
    return resting.Server.Received("/v3/event").back();
}

// The queue signs only what it also posts, so the envelope is signed here in the same way.
void RecordAndSign(benchmark::State& state) {
    RestingGame resting(true);
    const std::string record = SampleEvent(resting).Envelope()["data"];
    const OrrivantCore& core = The<OrrivantCore>();
    for (auto _ : state) {
        RecordEvent();
        const OrrivantData envelope{.Data = record, .CurrentSessionId = core.SessionId()};
        benchmark::DoNotOptimize(CreateRequest(
            {.Host = core.Settings().ApiHost, .Path = "/v3/event", .Body = WriteJson(envelope)}, core.Settings()));
    }
}

void DumpAndSign(benchmark::State& state) {
    RestingGame resting(true);
    const TestPublisher::Request sample = SampleEvent(resting);
    const TestPublisher::Json record = sample.Record();
    TestPublisher::Json envelope = sample.Envelope();
    for (auto _ : state) {
        envelope["data"] = record.dump();
        benchmark::DoNotOptimize(Hex(HmacSha256("secret", envelope.dump())));
    }
}

// Four minutes of frames, which end before the second health check.
constexpr int RestingFrames = 4 * 60 * 60, Events = 5000;

BENCHMARK_CAPTURE(RestingFrame, online, true)->Name("publisher/resting frame")->Iterations(RestingFrames);
BENCHMARK_CAPTURE(RestingFrame, offline, false)->Name("publisher/resting frame, offline")->Iterations(RestingFrames);
BENCHMARK(RecordAndSign)->Name("publisher/event")->Iterations(Events);
BENCHMARK(DumpAndSign)->Name("publisher/event, dumped and signed directly")->Iterations(Events);

}  // namespace
