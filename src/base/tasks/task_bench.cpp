/*
 * Measures what 1000 tasks cost per frame in several kinds of wait, with plain virtual calls and
 * plain allocations for comparison. RunFrames starts the tasks outside the timed loop, so an
 * iteration is one frame of the scheduler; StartAndEndTasks times starting and cancelling instead.
 */
#include "base/tasks/task.h"

#include <benchmark/benchmark.h>

#include <memory>

namespace {

constexpr int Count = 1000;

struct World {
    Clock clock;
    Provided<Tasks> tasks{clock};
    // Declared last, so it ends first and cancels the tasks while their scheduler still exists.
    Scope map{"map"};

    void Frame() {
        clock.Advance(1.0 / 60);
        tasks.RunTurn();
    }
};

template <class Start>
void RunFrames(benchmark::State& state, Start start) {
    World world;
    int steps = 0;
    for (int i = 0; i < Count; ++i) start(world, &steps);
    for (auto _ : state) world.Frame();
    benchmark::DoNotOptimize(steps);
}

Task<> EachFrame(Scope&, int* steps) {
    while (true) {
        co_await NextFrame();
        ++*steps;
    }
}
void TasksThatWaitEachFrame(benchmark::State& state) {
    RunFrames(state, [](World& world, int* steps) { EachFrame(world.map, steps).Forget(); });
}
BENCHMARK(TasksThatWaitEachFrame);

struct Stepped {
    virtual ~Stepped() = default;
    virtual void Step() { ++*steps; }
    int* steps;
};
void BareVirtualCalls(benchmark::State& state) {
    int steps = 0;
    std::vector<std::unique_ptr<Stepped>> all;
    for (int i = 0; i < Count; ++i) all.emplace_back(std::make_unique<Stepped>())->steps = &steps;
    benchmark::DoNotOptimize(all.data());
    for (auto _ : state) {
        for (const std::unique_ptr<Stepped>& one : all) one->Step();
    }
    benchmark::DoNotOptimize(steps);
}
BENCHMARK(BareVirtualCalls);

Task<> UntilStepped(Scope&, const int* steps) {
    // Nothing raises steps here, so each frame tests all 1000 conditions in vain.
    co_await Until([=] { return *steps > 0; });
}
void ConditionsThatDoNotHold(benchmark::State& state) {
    RunFrames(state, [](World& world, int* steps) { UntilStepped(world.map, steps).Forget(); });
}
BENCHMARK(ConditionsThatDoNotHold);

// At 60 frames a second this is due after 6e10 frames, so a frame only compares times.
Task<> ForEver(Scope&) { co_await Seconds(1e9); }
void WaitsForSeconds(benchmark::State& state) {
    RunFrames(state, [](World& world, int*) { ForEver(world.map).Forget(); });
}
BENCHMARK(WaitsForSeconds);

void StartAndEndTasks(benchmark::State& state) {
    World world;
    for (auto _ : state) {
        // Its destructor at the end of the iteration cancels the 1000 tasks, which is therefore
        // timed too.
        Scope popup("popup", world.map);
        for (int i = 0; i < Count; ++i) ForEver(popup).Forget();
    }
}
BENCHMARK(StartAndEndTasks);

void BareNewAndDelete(benchmark::State& state) {
    std::vector<std::unique_ptr<std::byte[]>> all(Count);
    for (auto _ : state) {
        // The blocks are not zeroed, and all 1000 exist before the first is freed, like the tasks
        // above.
        for (std::unique_ptr<std::byte[]>& one : all) one = std::make_unique_for_overwrite<std::byte[]>(344);
        benchmark::DoNotOptimize(all.data());
        for (std::unique_ptr<std::byte[]>& one : all) one.reset();
    }
}
BENCHMARK(BareNewAndDelete);

}  // namespace
