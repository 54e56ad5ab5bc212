/*
 * Times the store on the saved data of a long game: opening it, reading one value, and saving 300
 * changed values with and without waiting for the disk. Each benchmark builds its own LongPlayed
 * before it opens a Store, so the store is closed, and has saved, before the folder is deleted.
 * Setting up this data stays outside the timed loops.
 */
#include "engine/store/store.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace {

// A player of many months: 10,000 keys.
class LongPlayed {
public:
    LongPlayed() {
        std::filesystem::remove_all(Folder);
        // Closing this store at the end of the constructor saves the keys, so the benchmarks open
        // a filled folder.
        Store store(Folder);
        for (int i = 0; i < 10'000; ++i) store.SetInt(Key(i), i);
    }
    ~LongPlayed() { std::filesystem::remove_all(Folder); }

    static std::string Key(int i) { return "Game.Trovara.Map." + std::to_string(i) + ".Found"; }

    const std::string Folder = std::filesystem::temp_directory_path() / "trovara_store_bench";
};

}  // namespace

static void Open(benchmark::State& state) {
    const LongPlayed player;
    for (auto _ : state) {
        auto store = std::make_unique<Store>(player.Folder);
        benchmark::DoNotOptimize(store->GetInt(LongPlayed::Key(9'999)));
        // Closing saves as well, which must not count as time spent on opening.
        state.PauseTiming();
        store.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(Open)->Unit(benchmark::kMillisecond)->Iterations(20);

static void Read(benchmark::State& state) {
    const LongPlayed player;
    Store store(player.Folder);
    const std::string key = LongPlayed::Key(4'711);
    for (auto _ : state) benchmark::DoNotOptimize(store.GetInt(key));
}
BENCHMARK(Read);

// What the frame pays when a map ends: hundreds of writes and one save.
static void WriteAndSave(benchmark::State& state) {
    const LongPlayed player;
    Store store(player.Folder);
    int round = 0;
    for (auto _ : state) {
        ++round;
        // Touches keys 0, 30, 60 up to 8970, which all exist. The new round number makes each
        // write a real change.
        for (int i = 0; i < 300; ++i) store.SetInt(LongPlayed::Key(i * 30), round);
        store.Save();
    }
}
BENCHMARK(WriteAndSave)->Unit(benchmark::kMicrosecond);

static void SaveBlocking(benchmark::State& state) {
    const LongPlayed player;
    Store store(player.Folder);
    int round = 0;
    for (auto _ : state) {
        ++round;
        for (int i = 0; i < 300; ++i) store.SetInt(LongPlayed::Key(i * 30), round);
        if (!store.SaveNow()) state.SkipWithError("not saved");
    }
}
BENCHMARK(SaveBlocking)->Unit(benchmark::kMillisecond);
