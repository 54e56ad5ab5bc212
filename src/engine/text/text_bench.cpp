// A counter that changes in every frame, beside digits copied from a table.
#include "engine/text/text.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "engine/draw/pages.h"

namespace {

// Passes the same `laid` to every round, so its allocations are reused; a new one in the loop
// would be timed as well.
void Counter(benchmark::State& state) {
    Pages pages;
    Fonts fonts(pages, "build/content/fonts");
    const TextStyle style{.Weight = 800, .Size = 36};
    LaidText laid;
    char text[16];
    for (int number = 1000; auto _ : state) {
        // No terminator is written, so the length comes from the end pointer. The remainder keeps
        // to four digits at most: 9999 is followed by 0.
        const char* end = fmt::format_to(text, "{}", number++ % 10000);
        fonts.Lay({text, static_cast<std::size_t>(end - text)}, style, 0, laid);
        benchmark::DoNotOptimize(laid.Quads.data());
    }
}

void CounterBare(benchmark::State& state) {
    Pages pages;
    Fonts fonts(pages, "build/content/fonts");
    const LaidText digits = fonts.Lay("0123456789", {.Weight = 800, .Size = 36});
    std::vector<Quad> quads(16);
    char text[16];
    for (int number = 1000; auto _ : state) {
        const char* end = fmt::format_to(text, "{}", number++ % 10000);
        float pen = 0;
        Quad* next = quads.data();
        for (const char* c = text; c != end; ++c) {
            const auto digit = static_cast<std::size_t>(*c - '0');
            // The table text runs from 0 to 9, so a digit's value is its index in Letters and,
            // with one quad per digit, in Quads.
            const Rect& box = digits.Letters[digit].Box;
            *next = digits.Quads[digit];
            // The copied quad still stands at its place in the table; this shift brings the
            // digit's left edge to the pen.
            for (Vertex& v : next->Corners) v.Place.X += pen - box.Min.X;
            pen += box.Width();
            ++next;
        }
        benchmark::DoNotOptimize(quads.data());
        benchmark::ClobberMemory();
    }
}

BENCHMARK(Counter)->Name("text/counter");
BENCHMARK(CounterBare)->Name("text/counter, bare loop");

}  // namespace
