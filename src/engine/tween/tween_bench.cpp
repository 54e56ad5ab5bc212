/*
 * Measures what tweens cost: stepping 500 running ones, the same motion in a plain loop as a
 * yardstick, and creating 500 that are then killed unplayed.
 */
#include "engine/tween/test_world.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace {

constexpr int Count = 500;  // a coin burst

void RunningTweens(benchmark::State& state) {
    TweenWorld world;
    std::vector<Thing> things(Count);
    // A billion seconds keeps each tween from ending while it is measured.
    for (Thing& thing : things) world.Moving.To<Place>(thing, {1, 2}, 1e9);
    for (auto _ : state) {
        world.Time.Advance(1.0 / 60);
        world.Moving.Step(Tweens::Phase::Normal);
    }
    benchmark::DoNotOptimize(things.data());
}
BENCHMARK(RunningTweens);

void BareLoop(benchmark::State& state) {
    struct Motion {
        Thing* thing;
        Vec2 from, to;
        double position = 0, seconds = 1e9;
    };
    std::vector<Thing> things(Count);
    std::vector<Motion> motions;
    for (Thing& thing : things) motions.push_back({&thing, {}, {1, 2}});
    for (auto _ : state) {
        for (Motion& motion : motions) {
            motion.position += 1.0 / 60;
            const float left = 1 - static_cast<float>(motion.position / motion.seconds);
            // 1 - left² is OutQuad, the default curve of a tween, so both benchmarks compute the
            // same motion.
            motion.thing->Place = Lerp(motion.from, motion.to, 1 - left * left);
        }
        benchmark::ClobberMemory();
    }
}
BENCHMARK(BareLoop);

void StartAndEndTweens(benchmark::State& state) {
    TweenWorld world;
    Thing thing;
    for (auto _ : state) {
        // The scope ends with each iteration and kills its 500 tweens; none is ever stepped.
        Scope popup("popup", world.Map);
        for (int i = 0; i < Count; ++i) world.Moving.To<Place>({popup, thing}, {1, 2}, 1);
    }
}
BENCHMARK(StartAndEndTweens);

}  // namespace
