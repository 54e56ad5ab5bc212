// What screens cost beside the bare loop that does the same work by hand. Run from the project's folder.
#include <benchmark/benchmark.h>

#include <cstring>

#include "base/core/clock.h"
#include "base/core/the.h"
#include "base/records/problems.h"
#include "engine/canvas/runtime.h"
#include "engine/canvas/sample_views.h"
#include "engine/draw/pages.h"
#include "engine/draw/picture.h"
#include "engine/scene/lifecycle.h"
#include "engine/text/text.h"

namespace {

const std::string Content = "content/interface";

// Members are made in the order they stand in and end in reverse: pictures and fonts are built on
// the pages, the canvas on the interface, and the texts outlive the interface that was given their
// address. The constructor's body runs after that and hands over classes and texts before the
// templates are loaded.
struct Bench {
    Bench() {
        samples::AddClasses(interface);
        interface.SetTexts(&texts);
        interface.Load({theme.Folder, Content + "/samples"});
    }
    // The lifecycle is not run here, so a benchmark that ends views calls RunEnds itself.
    void Frame() {
        clock.Advance(1.0 / 60);
        interface.Step();
        interface.Layout();
    }

    const ThemeAlone theme{"canvas_bench"};
    Provided<Clock> clock;
    Pages pages;
    Provided<Pictures> pictures{pages, "build/content/atlas"};
    Provided<Fonts> fonts{pages, "build/content/fonts"};
    Provided<Lifecycle> lifecycle;
    SampleTexts texts{Content + "/samples/English.txt"};
    Interface interface;
    Canvas canvas{interface, {.Name = "app"}};
};

// A league of 125 players: some 750 widgets, 250 of them texts.
samples::LeaguePopup& OpenLeague(Bench& bench) {
    auto& league = bench.canvas.Make<samples::LeaguePopup>("LeaguePopup");
    std::vector<samples::Racer> racers(125, {.Medal = "gold", .Avatar = "avatar-1", .Name = "Otter", .Points = 2480});
    league.Rows.Show(std::move(racers));
    // 116 is the step from the top of one row to the next, so the list becomes 14500 units high.
    league["Rows"].SetSize({-1, 125 * 116});  // all of it is seen
    // These frames come before the timed loops, so the first layout and painting of the rows are
    // not counted there.
    for (int i = 0; i < 3; ++i) bench.Frame();
    return league;
}

// --- reading

std::string ManyTemplates() {
    const std::string text = ReadFile(Content + "/samples/samples.ui").value_or("");
    std::string all;
    // 11 copies of 13 names make 143 templates. Without names of their own the copies would clash
    // as duplicates.
    for (int copy = 0; copy < 11; ++copy) {
        std::string own = text;
        for (const char* name :
             {"OfflinePopup", "NextAreaPopup", "MapCompletePopup", "MapCard", "SettingsScreen", "HomeScreen",
              "LeaguePopup", "LeagueRow", "StorePopup", "ProductCard", "MapHud", "BoosterButton", "ItemCard"}) {
            const std::string wanted = name, other = wanted + std::to_string(copy);
            // The search goes on behind the new name, which begins with the old one: once MapCard
            // at 0 is MapCard3 it continues at 8, where a search from 0 would find the same place
            // without end.
            for (std::size_t at = own.find(wanted); at != own.npos; at = own.find(wanted, at + other.size()))
                own.replace(at, wanted.size(), other);
        }
        all += own;
    }
    return all;
}

// Theme and file texts are read once, before the loop. A pass builds its library from memory, so
// it reuses nothing of an earlier one.
void ReadAndMake143Templates(benchmark::State& state) {
    Bench bench;
    Theme theme;
    Problems problems;
    theme.Read(ReadFile(Content + "/theme.json").value_or(""), "theme.json", problems);
    const std::string kinds = ReadFile(Content + "/theme.ui").value_or(""), templates = ManyTemplates();
    for (auto _ : state) {
        canvas::Library library(theme, bench.pictures);
        library.Read("theme.ui", kinds, problems);
        library.Read("many.ui", templates, problems);
        std::size_t widgets = 0;
        // Summed anew in each pass, so the counter tells the widgets of one library, not of the
        // whole run.
        for (const std::string_view name : library.Names()) widgets += library.Find(name, problems)->Nodes.size();
        state.counters["widgets"] = static_cast<double>(widgets);
    }
}
BENCHMARK(ReadAndMake143Templates)->Unit(benchmark::kMicrosecond);

// Takes the same templates as ReadAndMake143Templates but stops at the parsed lines, which shows
// how much of that time is reading.
void ReadOnly(benchmark::State& state) {
    const std::string file = "many.ui", templates = ManyTemplates();
    Problems problems;
    for (auto _ : state) {
        std::vector<canvas::TopLine> lines = canvas::ReadTopLines(file, templates, problems);
        for (canvas::TopLine& line : lines) ReadChildren(line, problems);
        benchmark::DoNotOptimize(lines);
    }
}
BENCHMARK(ReadOnly)->Unit(benchmark::kMicrosecond);

void BareSplitIntoWords(benchmark::State& state) {
    const std::string templates = ManyTemplates();
    for (auto _ : state) {
        std::vector<std::string> words;
        for (std::size_t at = 0; at < templates.size();) {
            // Behind the last separator the search gives npos. Cut down to the size it ends the
            // loop; as npos, end + 1 would wrap to 0 and start over.
            const std::size_t end = std::min(templates.find_first_of(" \n", at), templates.size());
            // Two separators in a row give no word: in "a  b" the second pass has at = end = 2 and
            // is skipped.
            if (end > at) words.push_back(templates.substr(at, end - at));
            at = end + 1;
        }
        benchmark::DoNotOptimize(words);
    }
}
BENCHMARK(BareSplitIntoWords)->Unit(benchmark::kMicrosecond);

// --- making a popup

void MakeAndEndAPopup(benchmark::State& state) {
    Bench bench;
    for (auto _ : state) {
        // What End leaves to the lifecycle is run within the same pass, so it is timed and does
        // not pile up.
        bench.canvas.End(bench.canvas.Make("OfflinePopup"));
        bench.lifecycle.RunEnds();
    }
}
BENCHMARK(MakeAndEndAPopup);

void MakeLayOutAndEndAPopup(benchmark::State& state) {
    Bench bench;
    for (auto _ : state) {
        View& popup = bench.canvas.Make("OfflinePopup");
        // The one step more than in MakeAndEndAPopup, so the difference between the two is the
        // price of the layout.
        bench.interface.Layout();
        bench.canvas.End(popup);
        bench.lifecycle.RunEnds();
    }
}
BENCHMARK(MakeLayOutAndEndAPopup);

void BareCopyOfItsRecords(benchmark::State& state) {
    Bench bench;
    Problems problems;
    canvas::Library library(bench.interface.CurrentTheme(), bench.pictures);
    library.Read("theme.ui", ReadFile(Content + "/theme.ui").value_or(""), problems);
    library.Read("samples.ui", ReadFile(Content + "/samples/samples.ui").value_or(""), problems);
    // A reference into the library, which must stay alive and unchanged during the loop.
    const std::vector<canvas::Node>& nodes = library.Find("OfflinePopup", problems)->Nodes;
    state.counters["widgets"] = static_cast<double>(nodes.size());
    for (auto _ : state) {
        std::vector<canvas::Node> copy(nodes);
        benchmark::DoNotOptimize(copy.data());
    }
}
BENCHMARK(BareCopyOfItsRecords);

// --- frames

void QuietFrame(benchmark::State& state) {
    Bench bench;
    OpenLeague(bench);
    // Nothing changes between these frames, so this is the price of finding that out.
    for (auto _ : state) bench.Frame();
}
BENCHMARK(QuietFrame);

void OneNumberChanges(benchmark::State& state) {
    Bench bench;
    auto& home = bench.canvas.Make<samples::HomeScreen>("HomeScreen");
    for (int i = 0; i < 3; ++i) bench.Frame();
    for (auto _ : state) {
        // The number differs from the last one in each pass, so no frame can keep the old text.
        home.Coins += 1;
        bench.Frame();
    }
}
BENCHMARK(OneNumberChanges)->Unit(benchmark::kMicrosecond);

// Takes back what an earlier layout has worked out, for this node and those below it, so that
// Place has to measure the whole tree again.
void MarkAll(canvas::Node& node) {
    node.NeedsLayout = true;
    node.WantedWidth = node.WantedHeight = -1;
    for (canvas::Node* child = node.First(); child; child = child->Next()) MarkAll(*child);
}

int CountNodes(canvas::Node& node) {
    int count = 1;
    for (canvas::Node* child = node.First(); child; child = child->Next()) count += CountNodes(*child);
    return count;
}

void LayOutTheLeague(benchmark::State& state) {
    Bench bench;
    OpenLeague(bench);
    canvas::Node& root = *bench.canvas.Root().Get();
    canvas::TextFitter fitter(bench.fonts, bench.interface.CurrentTheme());
    canvas::Layout layout(fitter);
    state.counters["widgets"] = CountNodes(root);
    for (auto _ : state) {
        // Without the marks a second Place could reuse the sizes of the first. Place is called
        // directly, so no painting is timed.
        MarkAll(root);
        layout.Place(root, root.Width, root.Height);
    }
}
BENCHMARK(LayOutTheLeague)->Unit(benchmark::kMicrosecond);

void BareRectanglesOfTheLeague(benchmark::State& state) {
    struct Place {
        float Left, Top, Width, Height;
    };
    std::vector<Place> places(125 * 6);
    for (auto _ : state) {
        for (std::size_t row = 0; row < 125; ++row) {
            const float top = static_cast<float>(row) * 116;
            Place* const at = &places[row * 6];
            // Six rectangles a row, 750 in all: the row itself at its top, such as 232 for row 2,
            // then five inside it at 20, 122, 224, 326 and 428 from its left.
            at[0] = {0, top, 860, 104};
            float left = 20;
            for (std::size_t i = 1; i < 6; ++i) {
                at[i] = {left, 10, 84, 84};
                left += 102;
            }
        }
        // Nobody reads the rectangles, so these two lines keep the compiler from dropping the
        // writes.
        benchmark::DoNotOptimize(places.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(BareRectanglesOfTheLeague)->Unit(benchmark::kMicrosecond);

void HideAndShowOneRowOf125(benchmark::State& state) {
    Bench bench;
    auto& league = OpenLeague(bench);
    canvas::Node& root = *bench.canvas.Root().Get();
    canvas::TextFitter fitter(bench.fonts, bench.interface.CurrentTheme());
    canvas::Layout layout(fitter);
    const Widget row = league.Rows.Row(60);
    bool shown = true;
    for (auto _ : state) {
        // Flips in each pass, hiding first, so Place finds a change every time.
        row.Show(shown = !shown);
        layout.Place(root, root.Width, root.Height);
    }
}
BENCHMARK(HideAndShowOneRowOf125)->Unit(benchmark::kMicrosecond);

void PaintTheLeague(benchmark::State& state) {
    Bench bench;
    auto& league = OpenLeague(bench);
    bool on = false;
    for (auto _ : state) {
        // Alternates between two values that look alike, so each pass has something new to paint
        // while no size changes.
        league["Rows"].SetAlpha((on = !on) ? 0.999f : 1);
        bench.interface.Layout();
    }
    state.counters["quads"] = static_cast<double>(bench.canvas.Quads().size());
}
BENCHMARK(PaintTheLeague)->Unit(benchmark::kMicrosecond);

void BareCopyAndMoveOfItsQuads(benchmark::State& state) {
    Bench bench;
    OpenLeague(bench);
    // A copy of its own, so the loop does not read from the canvas.
    const std::vector<Quad> quads(bench.canvas.Quads().begin(), bench.canvas.Quads().end());
    std::vector<Quad> copy;
    for (auto _ : state) {
        // Clearing keeps the room, so after the first pass the vector need not grow.
        copy.clear();
        // Taken by value, since its corners are moved and the source must stay the same for the
        // next pass.
        for (Quad quad : quads) {
            for (Vertex& vertex : quad.Corners) vertex.Place += Vec2{1, 2};
            copy.push_back(quad);
        }
        benchmark::DoNotOptimize(copy.data());
    }
    state.counters["quads"] = static_cast<double>(quads.size());
}
BENCHMARK(BareCopyAndMoveOfItsQuads)->Unit(benchmark::kMicrosecond);

}  // namespace
