/*
 * Measures how fast a list of 600 records is written to JSON and read back, with throughput
 * counted in bytes of JSON text. Both benchmarks start from the same generated list, and the
 * reading one turns it into text before its timed loop begins.
 */
#include "base/records/json.h"

#include <benchmark/benchmark.h>

namespace {

struct Item {
    std::string Id;
    Vec3 Position;
    std::string Parent;
    int SortingLayer = 0, SortingOrder = 1;
    bool SkipShuffle = true, Flipped = false;
    float Angle = 0, Scale = 1, Alpha = 1;
};
template <class F>
void Fields(F& f, Item& i) {
    f("Id", i.Id);
    f("Position", i.Position);
    f("Parent", i.Parent);
    f("SortingLayer", i.SortingLayer);
    f("SortingOrder", i.SortingOrder);
    f("SkipShuffle", i.SkipShuffle);
    f("Flipped", i.Flipped);
    f("Angle", i.Angle);
    f("Scale", i.Scale);
    f("Alpha", i.Alpha);
}

// The items of a large map.
std::vector<Item> Level() {
    std::vector<Item> items(600);
    for (std::size_t i = 0; i < items.size(); ++i) {
        // Steps of 0.37 give the numbers fractions, so formatting and parsing handle more than
        // whole numbers: item 1 stands at 0.37, -0.37.
        const float place = static_cast<float>(i) * 0.37f;
        items[i] = {.Id = "item-" + std::to_string(i), .Position = {place, -place, 0}, .Angle = place};
    }
    return items;
}

}  // namespace

static void WriteLevel(benchmark::State& state) {
    const std::vector<Item> level = Level();
    std::size_t bytes = 0;
    for (auto _ : state) bytes += WriteJson(level).size();
    state.SetBytesProcessed(static_cast<std::int64_t>(bytes));
}
BENCHMARK(WriteLevel)->Unit(benchmark::kMicrosecond);

static void ReadLevel(benchmark::State& state) {
    const std::string text = WriteJson(Level());
    for (auto _ : state) {
        // Each round reads into a new list, so it includes the cost of growing it from empty.
        std::vector<Item> level;
        Problems problems;
        if (!ReadJson(text, level, problems) || level.size() != 600) state.SkipWithError("not read");
    }
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * text.size()));
}
BENCHMARK(ReadLevel)->Unit(benchmark::kMicrosecond);
