// A map as it is played, at rest and while a finger moves it: City Park, and a made one with 600 items. Beside it the
// bare loop that moves all that is alive and leaves the same quads. The first number is that of the items, 0 as drawn.
#include <benchmark/benchmark.h>

#include <optional>

#include "app/config/config.h"
#include "app/startup/app_controller.h"
#include "app/systems/game_state_service.h"
#include "base/core/log.h"
#include "base/files/temporary_folder.h"
#include "base/math/random.h"
#include "base/records/problems.h"
#include "ecs/contexts.h"
#include "engine/canvas/interface.h"
#include "engine/draw/picture.h"
#include "engine/frame/engine.h"
#include "engine/frame/frame_times.h"
#include "engine/input/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/motion.h"
#include "engine/scene/stage.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/inventory/inventory.h"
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
#include "program/lists.h"

namespace {

// The whole game, without a window.
class Game {
public:
    // Of City Park; 0: as it is drawn.
    explicit Game(std::int64_t items) {
        SetLogLevel(LogLevel::Fatal);
        Folders folders = FindFolders();
        folders.Data = data.Path;
        engine.emplace(EngineOptions{.Folders = folders, .Shows = EngineOptions::View::Nothing, .Scripted = true});
        AddAllViews(The<Interface>());
        The<Interface>().Load(folders.Content / "interface");
        app.emplace(*engine, AllLoaders());
        while (!Maybe<GameStateService>() || !The<GameStateService>().IsGameReady()) engine->Frame();

        map = *ClassicMap(*Config<TrovaraConfig>().Worlds.front());
        if (items > 0) Hide(items);
        // The one with which a new player begins.
        while (The<GameContext>().Has<LevelLoading>()) engine->Frame();
        RequestMap(map, "bench", "bench");
        while (CurrentMap() != &map || !The<GameContext>().Has<MapPopulated>()) engine->Frame();
        for (int i = 0; i < 200; ++i) engine->Frame();
    }
    ~Game() {
        app.reset();
        engine.reset();
    }

    // As many more as are missing, anywhere.
    void Hide(std::int64_t items) {
        auto design = std::make_shared<LevelContentData>(LevelContentOf(map, 0));
        RandomService random(1);
        for (std::int64_t i = ItemsCount(*design); i < items; ++i) {
            std::vector<CollectableItemInfo>& hidden = random.Element(design->Areas).Batches.front().Collectables;
            CollectableItemInfo another = hidden.front();
            another.Position = Vec3(random.Point(Vec2{-4.8f, -9}, Vec2{4.8f, 9}));
            hidden.push_back(another);
        }
        map.LevelDesignVariants.front().Content = design;
    }

    // Up and down again.
    void Drag(int frame) {
        const float way = static_cast<float>(std::abs(frame % 200 - 100)) * 6;
        const Vec2 at{540, 660 + way};
        frame == 0 ? The<Input>().Press(0, at) : The<Input>().Move(0, at);
    }

    TemporaryFolder data;
    std::optional<Engine> engine;
    std::optional<AppController> app;
    MapData map;
};

// Starts the booster anew whenever it has run out.
void KeepRunning(ConsumableType booster) {
    if (booster == ConsumableType::None || The<GameContext>().Has<ActiveBooster>()) return;
    AddConsumable(booster, 1);
    The<GameContext>().Create(UseBoosterRequest{FindBooster(booster)});
}

void Frame(benchmark::State& state, bool pans, ConsumableType booster = ConsumableType::None) {
    Game game(state.range(0));
    std::uint64_t allocations = 0;
    std::vector<double> frames;
    double allocatingFrames = 0;
    for (int frame = 0; auto _ : state) {
        KeepRunning(booster);
        if (pans) game.Drag(frame++);
        game.engine->Frame();
        allocations += The<FrameTimes>().Allocations();
        allocatingFrames += The<FrameTimes>().Allocations() > 0;
        // A phone mixes its music on the side.
        double& all = frames.emplace_back();
        for (const FrameTimes::Step& step : The<FrameTimes>().Steps()) {
            if (step.Name != "sound") all += step.Microseconds;
        }
    }
    // Other programs take their share of some frames.
    std::ranges::sort(frames);
    state.counters["usual frame, in us"] = frames[frames.size() / 2];
    for (const FrameTimes::Step& step : The<FrameTimes>().Steps()) {
        if (step.Microseconds > 0.5) state.counters[std::string(step.Name)] = step.Microseconds;
    }
    state.counters["allocations"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
    state.counters["allocating frames a second"] = 60 * allocatingFrames / static_cast<double>(state.iterations());
    state.counters["sprites"] = static_cast<double>(The<Stage>().Sprites().Count());
}

void BareLoop(benchmark::State& state, bool pans) {
    struct Thing {
        const Motion* Alive;
        Affine At;
        Vec2 Corners[4];  // from its foot
        Quad Shown;
    };
    const Folders folders = FindFolders();
    Problems problems;
    std::vector<AreaScenery> areas;
    for (const char* area : {"park/park", "park/fair", "park/camp"}) {
        areas.push_back(ReadScenery(folders.Made, area, problems));
    }
    std::vector<Thing> things;
    for (std::size_t i = 0; i < areas.size(); ++i) {
        const float up = static_cast<float>(i) * 19.2f;
        for (const SceneryThing& thing : areas[i].Props) {
            things.push_back(
                {.Alive = thing.Motion ? &*thing.Motion : nullptr,
                 .At = Affine::Placed(thing.Position + Vec2{0, up}, thing.Angle, {thing.Scale, thing.Scale}),
                 .Corners = {{-0.5f, 0}, {0.5f, 0}, {0.5f, 1}, {-0.5f, 1}}});
        }
    }
    const std::int64_t items = std::max<std::int64_t>(state.range(0), 63);
    for (std::int64_t i = 0; i < items; ++i) {
        things.push_back(things[i]);
        things.back().Alive = nullptr;
    }

    std::vector<Quad> seen(things.size());
    double seconds = 0;
    for (int frame = 0; auto _ : state) {
        seconds += Engine::FrameSeconds;
        const float up = pans ? static_cast<float>(std::abs(++frame % 200 - 100)) * 0.03f : 0;
        const Rect view = Rect::Around({0, up}, {6.4f, 11.3f});
        std::size_t count = 0;
        for (Thing& thing : things) {
            if (thing.Alive || frame == 0) {
                const Affine at = thing.Alive ? thing.At * PostureOf(*thing.Alive, seconds).Moved : thing.At;
                for (int i = 0; i < 4; ++i) thing.Shown.Corners[i].Place = at * thing.Corners[i];
            }
            if (BoundsOf({&thing.Shown, 1}).Overlaps(view)) seen[count++] = thing.Shown;
        }
        benchmark::DoNotOptimize(seen.data());
        benchmark::ClobberMemory();
    }
}

BENCHMARK_CAPTURE(Frame, rest, false)->Name("map/resting")->Arg(0)->Arg(600);
BENCHMARK_CAPTURE(BareLoop, rest, false)->Name("map/resting, bare loop")->Arg(0)->Arg(600);
BENCHMARK_CAPTURE(Frame, pans, true)->Name("map/panning")->Arg(0)->Arg(600);
BENCHMARK_CAPTURE(Frame, compass, true, ConsumableType::Compass)->Name("map/panning with the compass")->Arg(600);
BENCHMARK_CAPTURE(Frame, lantern, true, ConsumableType::Lantern)->Name("map/panning with the lantern")->Arg(600);
BENCHMARK_CAPTURE(BareLoop, pans, true)->Name("map/panning, bare loop")->Arg(0)->Arg(600);

}  // namespace
