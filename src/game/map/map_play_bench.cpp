// A map as it is played, with every feature open: a frame at rest and one while a finger moves the map, beside the bare
// loop that does the same work by hand, and the load and the end of a map with ten times the items.
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <limits>
#include <optional>

#include "app/config/config.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/math/random.h"
#include "base/records/problems.h"
#include "engine/draw/picture.h"
#include "engine/frame/frame_times.h"
#include "engine/input/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/motion.h"
#include "engine/script/script_player.h"
#include "engine/sound/audio.h"
#include "engine/store/store.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/inventory/inventory.h"
#include "game/level/hud/hud_config.h"
#include "game/level/navigation/going_home.h"
#include "game/level/performance/performance_monitoring.h"
#include "game/map/camera/camera_service.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/config/trovara_config.h"
#include "game/model/levels/area_scenery.h"
#include "game/model/levels/level_design.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/world_data.h"
#include "testing/frame_median.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"

namespace {

using SteadyClock = std::chrono::steady_clock;

// The whole game, without a window. The player has finished City Park, so all of it is open.
class RunningGame {
public:
    RunningGame() {
        SetLogLevel(LogLevel::Fatal);
        std::filesystem::copy_file("src/testing/profiles/two_worlds_done.db", data.Path / "player.db");
        // Hints for an idle player move the buttons.
        WriteFile(data.Path / "remote.json", R"({"Trovara_StuckUserTestGroup": 0})");
        game.emplace(data.Path);
        game->RunUntilPlaying();
        // What happens once a minute is no part of a resting frame: a report of the frame rate, and a button that hops.
        PerformanceMonitoringConfig reports = Config<PerformanceMonitoringConfig>();
        reports.AverageFpsAutoSendIntervalSeconds = std::numeric_limits<int>::max();
        The<ConfigCatalog>().Replace(reports);
        HudConfig hud = Config<HudConfig>();
        hud.WiggleMagIcon = false;
        The<ConfigCatalog>().Replace(hud);
    }

    void Frames(int count) {
        while (count-- > 0) game->Runs.Frame();
    }
    void Resize(Vec2 pixels) { game->Runs.Resize(pixels); }

    void Play(const MapData& map) {
        RequestMap(map, "bench", "bench");
        game->RunUntil([&] { return CurrentMap() == &map && Game().Has<MapPopulated>(); });
    }

private:
    TemporaryFolder data;
    std::optional<TestGame> game;
};

// City Park with this many items, those that it lacks anywhere; 0: as it is drawn.
MapData CityPark(std::int64_t items) {
    MapData map = *ClassicMap(*Config<TrovaraConfig>().Worlds.front());
    if (items == 0) return map;
    auto design = std::make_shared<LevelContentData>(LevelContentOf(map, 0));
    RandomService random(1);
    for (std::int64_t i = ItemsCount(*design); i < items; ++i) {
        std::vector<CollectableItemInfo>& hidden = random.Element(design->Areas).Batches.front().Collectables;
        CollectableItemInfo another = hidden.front();
        another.Position = Vec3(random.Point(Vec2{-4.8f, -9}, Vec2{4.8f, 9}));
        hidden.push_back(another);
    }
    map.LevelDesignVariants.front().Content = design;
    return map;
}

double MicrosecondsSince(SteadyClock::time_point begin) {
    return std::chrono::duration<double, std::micro>(SteadyClock::now() - begin).count();
}

// What a resting frame cannot avoid: it moves the living things in sight and writes their quads.
class BareLoop {
public:
    explicit BareLoop(const MapData& map) {
        Problems problems;
        for (const AssetRef<AreaData>& area : map.Areas) {
            const AreaScenery scenery = ReadScenery(FindFolders().Generated, area->AreaTemplateRef.Key, problems);
            for (const SceneryThing& thing : scenery.Props) Add(thing, PositionOf(*area));
        }
    }

    void Frame(const Rect& view, double seconds) {
        std::size_t count = 0;
        for (const Thing& thing : things) {
            if (!thing.Reach.Overlaps(view)) continue;
            const Affine at = thing.At * PostureOf(thing.Alive, seconds).Moved;
            const Rect& part = thing.Part;
            const Vec2 corners[] = {part.Min, {part.Max.X, part.Min.Y}, part.Max, {part.Min.X, part.Max.Y}};
            for (int i = 0; i < 4; ++i) quads[count].Corners[i].Place = at * corners[i];
            ++count;
        }
        benchmark::DoNotOptimize(quads.data());
        benchmark::ClobberMemory();
    }

private:
    struct Thing {
        Motion Alive;
        Affine At;
        Rect Part, Reach;
    };
    void Add(const SceneryThing& thing, Vec2 origin) {
        if (!thing.Motion) return;
        const Picture& picture = *The<Pictures>().Find(thing.Picture);
        const Affine at = Affine::Placed(thing.Position + origin, thing.Angle,
                                         {thing.Flipped ? -thing.Scale : thing.Scale, thing.Scale});
        const Rect part{-picture.Pivot / 100, (picture.Size - picture.Pivot) / 100};
        things.push_back({*thing.Motion, at, part, at.Around(ReachOf(*thing.Motion, part))});
        quads.emplace_back();
    }

    std::vector<Thing> things;
    std::vector<Quad> quads;
};

// Starts the booster anew whenever it has run out.
void KeepRunning(ConsumableType booster) {
    if (booster == ConsumableType::None || Game().Has<ActiveBooster>()) return;
    AddConsumable(booster, 1);
    Game().Create(UseBoosterRequest{FindBooster(booster)});
}

void Frame(benchmark::State& state, bool pans, ConsumableType booster = ConsumableType::None,
           Vec2 screen = {1080, 1920}) {
    RunningGame game;
    game.Resize(screen);
    const MapData map = CityPark(state.range(0));
    game.Play(map);
    game.Frames(12000);  // until the offers for an idle player have appeared
    The<ModalService>().CloseAllPopups();
    game.Frames(2000);
    The<Audio>().Pause();
    BareLoop bare(map);

    std::uint64_t allocations = 0;
    FrameMedian frames, floors;
    for (int frame = 0; auto _ : state) {
        KeepRunning(booster);
        const float way = static_cast<float>(std::abs(frame % 200 - 100)) / 100;  // there and back
        const Vec2 finger = screen * Vec2{0.5f, Lerp(0.34f, 0.66f, way)};
        if (pans) frame == 0 ? The<Input>().Press(0, finger) : The<Input>().Move(0, finger);
        // These frames follow each other faster than the disk writes. A player's seconds are long enough for it.
        if (++frame % 60 == 0) The<Store>().SaveNow();
        game.Frames(1);
        allocations += The<FrameTimes>().Allocations();
        frames.AddGameFrame();
        floors.Measure([&] { bare.Frame(MapCamera().Seen(), The<Clock>().Time()); });
    }
    state.counters["us"] = frames.Microseconds();
    state.counters["floor us"] = floors.Microseconds();
    state.counters["allocations"] = static_cast<double>(allocations);
}

// Loads the map and leaves it again. The fastest of three times counts.
double LoadAndLeave(RunningGame& game, std::int64_t items) {
    const MapData map = CityPark(items);
    double fastest = std::numeric_limits<double>::max();
    for (int i = 0; i < 3; ++i) {
        const SteadyClock::time_point begin = SteadyClock::now();
        game.Play(map);
        const double load = MicrosecondsSince(begin);
        game.Frames(300);
        const SteadyClock::time_point end = SteadyClock::now();
        GoBackHome();
        game.Frames(60);
        fastest = std::min(fastest, load + MicrosecondsSince(end));
    }
    return fastest / 1000;
}

void ManyItems(benchmark::State& state) {
    RunningGame game;
    for (auto _ : state) {
        state.counters["floor ms"] = LoadAndLeave(game, 600);
        state.counters["ms"] = LoadAndLeave(game, 6000);
    }
}

// Finds things until an area and its popups have opened, then opens the settings and the store. It is played in real
// time, as the game spreads work over frames. Letters that are drawn ahead take only time that a frame has to spare.
void LongestFrame(benchmark::State& state) {
    std::string script = "wait-for \"Trovara TapToPlayMenu\"\ngo-on\nwait 3\n";
    for (int i = 0; i < 9; ++i) script += "tap item any\nwait 1.5\ngo-on\nwait 2\ngo-on\nwait 0.6\n";
    script += "open \"Trovara SettingsScreen\"\nwait 1\nkey Escape\nwait 1\nopen StorePopup\nwait 2\nquit";

    SetLogLevel(LogLevel::Fatal);
    const TemporaryFolder data;
    std::filesystem::copy_file("src/testing/profiles/two_worlds_done.db", data.Path / "player.db");
    Engine engine({.Folders = TestGame::FoldersFor(data.Path), .Output = EngineOptions::OutputKind::Pictures});
    ScriptPlayer player(engine, ParseScript(script, "played"), data.Path);
    The<Store>().IsScripted = false;  // nobody waits for the disk
    const WholeGame game(engine);
    AddAllCommands(player);
    The<FrameTimes>().StepsEvery = 1;
    std::vector<double> frames;
    for (auto _ : state) {
        while (!engine.IsOver()) {
            engine.Frame();
            double& frame = frames.emplace_back();
            for (const FrameTimes::Step& step : The<FrameTimes>().Steps()) {
                if (step.Name != "draw" && step.Name != "sound") frame += step.Microseconds / 1000;
            }
            if (!Maybe<GameContext>() || !Game().Has<MapPopulated>()) frames.clear();
        }
    }
    state.counters["ms"] = std::ranges::max(frames);
}

void RunOnce(benchmark::internal::Benchmark* bench) { bench->Iterations(1)->Unit(benchmark::kMillisecond); }

// 1,200 frames take only milliseconds, in which the machine may be busy with something else.
void RunFiveTimes(benchmark::internal::Benchmark* bench) {
    bench->Iterations(1200)->Repetitions(5)->DisplayAggregatesOnly();
}

BENCHMARK_CAPTURE(Frame, rest, false)->Name("map/resting")->Arg(0)->Arg(600)->Apply(RunFiveTimes);
BENCHMARK_CAPTURE(Frame, pans, true)->Name("map/panning")->Arg(0)->Arg(600)->Apply(RunFiveTimes);
BENCHMARK_CAPTURE(Frame, wide_rest, false, ConsumableType::None, Vec2{1440, 900})
    ->Name("map/resting on a desktop")
    ->Arg(0)
    ->Apply(RunFiveTimes);
BENCHMARK_CAPTURE(Frame, wide_pans, true, ConsumableType::None, Vec2{1440, 900})
    ->Name("map/panning on a desktop")
    ->Arg(0)
    ->Apply(RunFiveTimes);
BENCHMARK_CAPTURE(Frame, compass, true, ConsumableType::Compass)
    ->Name("map/panning with the compass")
    ->Arg(600)
    ->Apply(RunFiveTimes);
BENCHMARK_CAPTURE(Frame, lantern, true, ConsumableType::Lantern)
    ->Name("map/panning with the lantern")
    ->Arg(600)
    ->Apply(RunFiveTimes);
BENCHMARK(ManyItems)->Name("map/6,000 items")->Apply(RunOnce);
BENCHMARK(LongestFrame)->Name("map/longest frame")->Apply(RunOnce);

}  // namespace
