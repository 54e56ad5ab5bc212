#include "game/model/events/event_schedule.h"

#include <benchmark/benchmark.h>

// Finding the running events in a schedule like the game's. The argument is the year, which must not matter.
static void FindRunningEvents(benchmark::State& state) {
    using namespace std::chrono;
    const DateTime start = sys_days{2026y / January / 2};
    std::vector<EventScheduleRow> rows{{{"weekend"}, start, {.Days = 7}, 3}, {{"a", "b", "c"}, start, {.Days = 4}, 4}};
    for (int i = 0; i < 7; ++i) rows.push_back({{"season"}, start + days{50 * i}, {.IsYearly = true}, 10});

    const DateTime now = sys_days{year{static_cast<int>(state.range(0))} / July / 4};
    for (auto _ : state) {
        for (const EventScheduleRow& row : rows) benchmark::DoNotOptimize(OccurrenceAt(row, now));
    }
}
BENCHMARK(FindRunningEvents)->Arg(2027)->Arg(2127);
