// The editor beside the game. Opening a map may take 1.5 times the game's load of it. With 600 markers, a resting frame
// and a frame of a drag may cost 3 times the game's resting and panning frame, drawing aside.
#include <benchmark/benchmark.h>

#include <chrono>

#include "base/files/temporary_folder.h"
#include "base/math/random.h"
#include "editor/editor_app.h"
#include "editor/editor_config.h"
#include "editor/level_editor.h"
#include "engine/draw/picture.h"
#include "engine/frame/allocations.h"
#include "engine/frame/engine.h"
#include "engine/input/input.h"
#include "engine/scene/camera.h"
#include "engine/script/script_player.h"
#include "game/map/camera/camera_service.h"
#include "program/lists.h"
#include "program/whole_game.h"

namespace {

// Runs the work once and returns its wall time. The steady clock keeps a change of the system time
// during the work out of the result.
template <class F>
double Milliseconds(F work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Pictures are loaded, but no frame is drawn.
struct Program {
    // Only fatal messages pass, so the cost of logging stays out of the frame times.
    explicit Program(bool isEditor) : Runs(OptionsFor(isEditor)) { SetLogLevel(LogLevel::Fatal); }

    // The constructor calls this while Runs is still being built, so it may read Data and nothing
    // declared after it. Game and editor differ here only in IsDesktopTool, which keeps their
    // figures comparable.
    EngineOptions OptionsFor(bool isEditor) const {
        Folders folders = FindFolders();
        folders.Data = Data.Path;
        folders.Designs = Data.Path / "designs";
        return {.Folders = folders,
                .Output = EngineOptions::OutputKind::Pictures,
                .Scripted = true,
                .IsDesktopTool = isEditor};
    }

    // The median frame in microseconds; with `pressed`, while the pointer circles around that pixel.
    double Frame(std::optional<Vec2> pressed = {}) {
        // The press comes before the first frame, so frame 0 sees it at rest and the moves begin
        // with frame 1, on a circle 60 pixels from the pressed point.
        if (pressed) The<Input>().Press(0, *pressed);
        std::vector<double> frames;
        for (int frame = 0; frame < 201; ++frame) {
            if (pressed && frame > 0) The<Input>().Move(0, *pressed + 60 * Heading(static_cast<float>(frame) * 9));
            // Only the engine's frame is timed, not the pointer move before it. The factor 1000
            // turns milliseconds into microseconds.
            frames.push_back(1000 * Milliseconds([this] { Runs.Frame(); }));
        }
        // Without the release the button would stay down for whatever runs next on this engine.
        if (pressed) The<Input>().Release(0, *pressed);
        std::ranges::sort(frames);
        // Of 201 sorted frames this is index 100, with 100 frames on either side, so a few slow
        // frames at the start do not shift the result.
        return frames[frames.size() / 2];
    }

    // Must stay above Runs: it is built first because OptionsFor reads its path, and destroyed
    // last, so the folder outlives the engine that uses it.
    TemporaryFolder Data;
    Engine Runs;
};

// Open is in milliseconds, Resting and Moving are in microseconds per frame. Moving is a pan in
// the game and the drag of a marker in the editor.
struct Costs {
    double Open = 0, Resting = 0, Moving = 0;
};

// Measures the game's side of the comparison. The engine lives only as long as this call.
Costs OfGame() {
    Program program(false);
    const WholeGame game(program.Runs);
    ScriptPlayer player(program.Runs, {}, {});
    program.Runs.Source = {};
    AddAllCommands(player);
    const auto play = [&](std::string_view line) {
        // Start returns a check that is asked before each frame, so a command that is done at once
        // costs no frame. There is no limit on the frames here.
        for (const auto isDone = player.Start(line); !isDone();) program.Runs.Frame();
    };
    // Another map is loaded first, so the timed load does not also pay for what the first load of
    // a program sets up.
    play("load-map park");
    const double open = Milliseconds([&] { play("load-map harbour"); });
    play("go-on");
    // Braces evaluate from left to right, so the resting frame is measured before the pan from the
    // middle of the screen moves the camera.
    return {open, program.Frame(), program.Frame(Engine::ScriptedScreen / 2)};
}

// Measures the editor with the same map as the game, then fills it up to 600 markers for the two
// frame times.
Costs OfEditor() {
    Program program(true);
    const LevelEditorAppController app(program.Runs, ListsForEditor());
    LevelEditor& editor = Editor();
    program.Runs.Frame();
    // The frame after LoadMap belongs to the measured time, as the game's load is also timed
    // together with its frames.
    const double open = Milliseconds([&] {
        editor.LoadMap(*FindMapById("harbour"), true);
        program.Runs.Frame();
    });
    // The fixed seed puts the extra items at the same places in each run. The map's own markers
    // count towards the 600.
    RandomService random(1);
    while (editor.AllMarkers().size() < 600) editor.AddRandomItem(random.Point(Vec2{-5, -47}, Vec2{5, 9}));
    const double resting = program.Frame();
    const Vec2 marker = editor.AllMarkers().front()->WorldPosition();
    // The camera has to be placed before ToScreen is asked, or the press would miss the marker and
    // pan instead of drag.
    PlaceCamera(marker);
    return {open, resting, program.Frame(MapCamera().ToScreen(marker))};
}

// The two declarators run in order, and OfGame has destroyed its engine before OfEditor builds
// one. A ratio is the editor's cost over the game's: 300 ms against 200 ms gives 1.5.
void BesideTheGame(benchmark::State& state) {
    for (auto _ : state) {
        const Costs game = OfGame(), editor = OfEditor();
        state.counters["open ms"] = editor.Open;
        state.counters["open times game"] = editor.Open / game.Open;
        state.counters["resting us"] = editor.Resting;
        state.counters["resting times game"] = editor.Resting / game.Resting;
        state.counters["drag us"] = editor.Moving;
        state.counters["drag times panning"] = editor.Moving / game.Moving;
    }
}

// Watches heap and texture memory while one editor goes from map to map.
void TenMaps(benchmark::State& state) {
    for (auto _ : state) {
        Program program(true);
        const LevelEditorAppController app(program.Runs, ListsForEditor());
        const auto open = [&](const char* id) {
            Editor().LoadMap(*FindMapById(id), true);
            // A few frames let the program settle after the load before memory is read.
            for (int frame = 0; frame < 5; ++frame) program.Runs.Frame();
        };
        const auto report = [&](const std::string& when) {
            state.counters[when + " heap MiB"] = static_cast<double>(HeapInUse()) / (1 << 20);
            // Shifting 1 by 20 gives 1048576, the bytes of one MiB.
            state.counters[when + " texture MiB"] = static_cast<double>(The<Pictures>().TextureBytes()) / (1 << 20);
        };
        open("park");
        report("first");
        // The second round tells a leak from what is made only once.
        for (const char* round : {"last", "second round"}) {
            // The list ends with park, the map of the first report, so the three reports compare
            // the same map: after 1, 10 and 19 openings.
            for (const char* id :
                 {"harbour", "station", "coral", "snow", "vikings", "park-time", "thief-1", "snow-night", "park"}) {
                open(id);
            }
            report(round);
        }
    }
}

// One iteration is enough, as the medians are taken inside. The counters are assigned, not summed,
// so further iterations would only overwrite them.
BENCHMARK(BesideTheGame)->Name("editor/beside the game")->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(TenMaps)->Name("editor/memory of ten maps")->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
