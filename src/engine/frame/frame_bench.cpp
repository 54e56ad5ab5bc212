// A whole frame without a window: items that can be tapped while they are seen, 2,000 sprites on the screen and 1,000
// parts of the interface, beside the bare loop that leaves the same bytes. The first number is that of the items.
#include <benchmark/benchmark.h>
#include <fmt/core.h>

#include <filesystem>
#include <fstream>
#include <optional>
#include <random>

#include "base/core/log.h"
#include "engine/canvas/interface.h"
#include "engine/draw/picture.h"
#include "engine/frame/engine.h"
#include "engine/frame/frame_times.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"
#include "engine/scene/objects.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/stage.h"

namespace {

constexpr int SpritesSeen = 2000, InterfaceParts = 1000;

class Scene {
public:
    // The process id in the folder's name keeps two benchmarks that run at once from sharing
    // files.
    explicit Scene(std::int64_t items)
        : folder(std::filesystem::temp_directory_path() / fmt::format("trovara-bench-{}", getpid())) {
        SetLogLevel(LogLevel::Fatal);  // no fonts and no pictures: this scene needs none
        std::filesystem::create_directories(folder / "interface");
        std::ofstream(folder / "interface/theme.json") << R"({"palettes": {"Default": {"marigold": "#FFBC33"}}})";
        std::ofstream parts(folder / "interface/parts.ui");
        parts << "grid Parts columns=40 gap=2\n";
        for (int i = 0; i < InterfaceParts; ++i) parts << "  stack height=20 tint=marigold\n";
        // Closing writes out what is still buffered, so that Load further down reads the whole
        // file.
        parts.close();
        engine.emplace(EngineOptions{.Folders = {folder, folder, folder / "data"},
                                     .Output = EngineOptions::OutputKind::Nothing,
                                     .Scripted = true});

        camera = &The<Objects>().New("camera");
        camera->Add<Camera>();
        std::mt19937 random(1);
        // The sprites stay within 8 units of the middle, so they remain in view while the camera
        // pans. The items spread over 57.6 units of height, of which a view of 19.2 shows a third:
        // about 200 of 600.
        std::uniform_real_distribution<float> x(-5.4f, 5.4f), seenY(-8, 8), y(-9.6f, 48);
        const auto add = [&](Vec2 at) -> Object& {
            Object& object = The<Objects>().New("thing");
            object.SetLocalPosition(at);
            object.Add<SpriteView>().Change().Picture = The<Pictures>().White();
            return object;
        };
        for (int i = 0; i < SpritesSeen; ++i) add({x(random), seenY(random)});
        for (std::int64_t i = 0; i < items; ++i) {
            Object& item = add({x(random), y(random)});
            item.Add<CircleCollider>(0.3f).OnlyWhileSeen = true;
        }
        The<Interface>().Load({(folder / "interface").string()});
        canvas.emplace(The<Interface>(), CanvasSettings{.Name = "Parts"});
        canvas->Make("Parts");
        // These frames run before the timing starts, which keeps the work of the first frames out
        // of the result.
        for (int i = 0; i < 10; ++i) engine->Frame();
    }
    // The canvas was made from the engine's Interface, so it goes first. The folder goes last,
    // when the engine no longer uses the files in it.
    ~Scene() {
        canvas.reset();
        engine.reset();
        std::filesystem::remove_all(folder);
    }

    // Moves the camera down and up between 0 and 1 in steps of 0.01, with a period of 200 frames:
    // frame 1 gives 0.99, frame 100 gives 0 and frame 200 gives 1 again.
    void Pan(int frame) { camera->SetLocalPosition(Vec2{0, static_cast<float>(std::abs(frame % 200 - 100)) * 0.01f}); }

    std::filesystem::path folder;
    std::optional<Engine> engine;
    std::optional<Canvas> canvas;
    Object* camera = nullptr;
};

void Frame(benchmark::State& state, bool pans) {
    Scene scene(state.range(0));
    std::uint64_t allocations = 0;
    for (int frame = 0; auto _ : state) {
        if (pans) scene.Pan(++frame);
        scene.engine->Frame();
        allocations += The<FrameTimes>().Allocations();
    }
    // The steps are those of the last frame that was measured step by step, not an average, while
    // the allocations below are averaged over all iterations. Steps of half a microsecond or less
    // are left out.
    for (const FrameTimes::Step& step : The<FrameTimes>().Steps()) {
        if (step.Microseconds > 0.5) state.counters[std::string(step.Name)] = step.Microseconds;
    }
    state.counters["allocations"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}

void BareLoop(benchmark::State& state, bool pans) {
    struct Thing {
        Quad Shown;
        bool IsSeen = false, CanBeHit = false;
    };
    // The seed, the ranges and the order of the draws match those of Scene, so both benchmarks
    // place their things alike.
    std::mt19937 random(1);
    std::uniform_real_distribution<float> x(-5.4f, 5.4f), seenY(-8, 8), y(-9.6f, 48);
    std::vector<Thing> things(SpritesSeen + static_cast<std::size_t>(state.range(0)));
    for (std::size_t i = 0; i < things.size(); ++i) {
        const Vec2 at{x(random), i < SpritesSeen ? seenY(random) : y(random)};
        // All four corners share one place, so testing the first corner is enough to tell whether
        // the thing is seen.
        for (Vertex& corner : things[i].Shown.Corners) corner.Place = at;
    }
    // Has room for every thing, so 'count' cannot run past the end even if all are seen.
    std::vector<Quad> seen(things.size());
    for (int frame = 0; auto _ : state) {
        const float up = pans ? static_cast<float>(std::abs(++frame % 200 - 100)) * 0.01f : 0;
        const Rect view{{-5.4f, up - 9.6f}, {5.4f, up + 9.6f}};
        // Runs before IsSeen is renewed, so an item can be hit if it was seen in the previous
        // frame. The first 2,000 things are plain sprites and are skipped.
        for (std::size_t i = SpritesSeen; i < things.size(); ++i) things[i].CanBeHit = things[i].IsSeen;
        std::size_t count = 0;
        for (Thing& thing : things) {
            thing.IsSeen = view.Contains(thing.Shown.Corners[0].Place);
            if (thing.IsSeen) seen[count++] = thing.Shown;
        }
        // Without these two calls the compiler could drop the copies, as nothing reads them.
        benchmark::DoNotOptimize(seen.data());
        benchmark::ClobberMemory();
    }
}

BENCHMARK_CAPTURE(Frame, rest, false)->Name("frame/resting")->Arg(600)->Arg(6000);
BENCHMARK_CAPTURE(BareLoop, rest, false)->Name("frame/resting, bare loop")->Arg(600)->Arg(6000);
BENCHMARK_CAPTURE(Frame, pans, true)->Name("frame/panning")->Arg(600)->Arg(6000);
BENCHMARK_CAPTURE(BareLoop, pans, true)->Name("frame/panning, bare loop")->Arg(600)->Arg(6000);

}  // namespace
