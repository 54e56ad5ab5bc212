// The home screen with everything open: a frame at rest and one while a finger scrolls, beside a bare loop that moves
// all quads of the interface.
#include <benchmark/benchmark.h>

#include "base/core/log.h"
#include "engine/frame/frame_times.h"
#include "engine/input/input.h"
#include "engine/sound/audio.h"
#include "game/level/navigation/going_home.h"
#include "game/model/progression/progression_records.h"
#include "testing/frame_median.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"

namespace {

// Starts a game in a temporary folder and brings it to the given tab with all maps unlocked. The
// cheat comes before going home, so the challenges page has no lock when it is opened.
struct GameAtHome {
    explicit GameAtHome(UiTab tab) {
        SetLogLevel(LogLevel::Fatal);
        Game.emplace(Folder.Path);
        Game->RunUntilPlaying();
        The<AppContext>().Set<AllMapsUnlockedCheat>(true);
        GoBackHome(tab);
        // Popups may open at any time while the screen settles, so they are closed after each of
        // the 240 frames.
        for (int i = 0; i < 240; ++i) {
            Game->Runs.Frame();
            The<ModalService>().CloseAllPopups();
        }
    }

    // Declared before the game, so that the folder exists when the game starts and is removed only
    // after the game has gone.
    TemporaryFolder Folder;
    std::optional<TestGame> Game;
};

void HomeFrame(benchmark::State& state, UiTab tab, bool scrolls) {
    GameAtHome home(tab);
    int frame = 0;
    const auto step = [&] {
        // The finger moves 8 units a frame, up and back in 200 frames: y is 1300 at frame 0, 500
        // at frame 100 and 1300 again at frame 200.
        const Vec2 at{540, 500 + static_cast<float>(std::abs(frame % 200 - 100)) * 8};
        // Pressed once and never released, so the whole run is a single drag.
        if (scrolls) frame == 0 ? The<Input>().Press(0, at) : The<Input>().Move(0, at);
        ++frame;
        home.Game->Runs.Frame();
    };
    while (frame < 200) step();  // the first pass loads pictures and grows buffers
    The<Audio>().Pause();

    std::uint64_t allocations = 0;
    FrameMedian frames, floors;
    std::vector<Quad> moved;
    for (auto _ : state) {
        step();
        allocations += The<FrameTimes>().Allocations();
        frames.AddGameFrame();
        floors.Measure([&] {
            // Clearing keeps the capacity, so the bare loop soon stops allocating.
            moved.clear();
            for (const Canvas* canvas : The<Interface>().Canvases()) {
                moved.insert(moved.end(), canvas->Quads().begin(), canvas->Quads().end());
            }
            for (Quad& quad : moved) {
                for (Vertex& corner : quad.Corners) corner.Place.Y += 8;
            }
            benchmark::DoNotOptimize(moved.data());
            benchmark::ClobberMemory();
        });
    }
    // The benchmark's own time includes the bare loop as well, so the frame is reported by this
    // counter.
    state.counters["us"] = frames.Microseconds();
    if (scrolls) state.counters["floor us"] = floors.Microseconds();
    // A total over all iterations, not a figure per frame.
    state.counters["allocations"] = static_cast<double>(allocations);
}
// 1200 iterations are six full sweeps of the finger, so each part of the movement weighs the same.
BENCHMARK_CAPTURE(HomeFrame, worlds, UiTab::Home, false)->Name("home/resting")->Iterations(1200);
BENCHMARK_CAPTURE(HomeFrame, worlds, UiTab::Home, true)->Name("home/scrolling")->Iterations(1200);
BENCHMARK_CAPTURE(HomeFrame, challenges, UiTab::Challenges, false)->Name("challenges/resting")->Iterations(1200);
BENCHMARK_CAPTURE(HomeFrame, challenges, UiTab::Challenges, true)->Name("challenges/scrolling")->Iterations(1200);

}  // namespace
