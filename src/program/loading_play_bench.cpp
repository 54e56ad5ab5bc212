// The start, the load of a map, the opening of screens and the memory that they take. Each time is shown beside two
// floors: decoding the pictures that are shown for the first time, on as many threads, and the same with handing them
// to the graphics driver. The floors are measured right after the game, under the same load. Also what the night costs
// a drawn frame.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>
#include <zstd.h>

#include <atomic>
#include <chrono>
#include <ctime>
#include <fstream>
#include <functional>
#include <optional>
#include <set>
#include <thread>

#include "app/assets/assets.h"
#include "app/config/config.h"
#include "app/systems/game_state_service.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "base/records/json.h"
#include "ecs/contexts.h"
#include "engine/canvas/interface.h"
#include "engine/draw/page_cache.h"
#include "engine/draw/picture.h"
#include "engine/draw/renderer.h"
#include "engine/frame/draw_frame.h"
#include "engine/frame/engine.h"
#include "engine/frame/frame_times.h"
#include "engine/scene/stage.h"
#include "engine/sound/audio.h"
#include "engine/text/text.h"
#include "game/economy/store/store_view.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/level/navigation/home_records.h"
#include "game/level/navigation/main_menu_service.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/menu/home/level_tab.h"
#include "game/menu/home/main_menu_view.h"
#include "game/model/config/trovara_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/product_data.h"
#include "game/model/progression/progression_records.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "program/whole_game.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"
#include "ui/views/ui_view.h"

namespace {

// Milliseconds. The processor time is that of all threads together.
struct Cost {
    double Wall = 0, Processor = 0;
    friend Cost operator+(Cost a, Cost b) { return {a.Wall + b.Wall, a.Processor + b.Processor}; }
};

template <class F>
Cost Measure(F work) {
    const auto wall = std::chrono::steady_clock::now();
    const std::clock_t processor = std::clock();
    work();
    return {std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - wall).count(),
            1000.0 * static_cast<double>(std::clock() - processor) / CLOCKS_PER_SEC};
}

AtlasIndex IndexOf(const std::string& set) {
    AtlasIndex index;
    Problems problems;
    ReadJson(ReadFile(FindFolders().Generated / "atlas" / (set + ".json")).value(), index, problems);
    return index;
}

using Names = std::set<std::string>;

// Decodes the pages that hold these pictures; without names, all pages of the set.
Cost Decode(const std::string& set, const std::optional<Names>& names = std::nullopt) {
    const std::string path = FindFolders().Generated / "atlas" / set;
    const AtlasIndex index = IndexOf(set);
    std::set<int> wanted;
    for (const AtlasPicture& picture : index.Pictures) {
        if (names && !names->contains(picture.Name)) continue;
        if (picture.Pieces.empty()) wanted.insert(picture.Page);
        for (const AtlasPiece& piece : picture.Pieces) wanted.insert(piece.Page);
    }
    const std::vector<int> pages(wanted.begin(), wanted.end());
    const std::string packed = ReadFile(path + ".pages").value();
    std::vector buffers(PageReader::Workers, std::vector<char>(PageBytesWithLevels));
    return Measure([&] {
        std::atomic<std::size_t> next = 0;
        std::vector<std::jthread> workers;
        for (std::vector<char>& buffer : buffers) {
            workers.emplace_back([&] {
                for (std::size_t i = next++; i < pages.size(); i = next++) {
                    const AtlasPage& page = index.Pages[pages[i]];
                    ZSTD_decompress(buffer.data(), buffer.size(), packed.data() + page.Offset, page.Size);
                }
            });
        }
    });
}

std::vector<CachedPage*> PagesOf(const Picture& picture) {
    std::vector<CachedPage*> pages;
    if (picture.Area.Page) pages.push_back(picture.Area.Page);
    for (const Picture::Piece& piece : picture.Pieces) pages.push_back(piece.Area.Page);
    return pages;
}

Names InterfaceInMemory() {
    Names names;
    for (const AtlasPicture& picture : IndexOf("interface").Pictures) {
        if (!The<Pictures>().Has(picture.Name)) continue;  // no set is open yet
        const std::vector<CachedPage*> pages = PagesOf(*The<Pictures>().Find(picture.Name));
        if (std::ranges::any_of(pages, &CachedPage::IsLoaded)) names.insert(picture.Name);
    }
    return names;
}

void Report(benchmark::State& state, Cost game, Cost floor) {
    state.SetIterationTime(game.Wall / 1000);
    state.counters["floor ms"] = floor.Wall;
    state.counters["times floor"] = game.Wall / floor.Wall;
    state.counters["cpu ms"] = game.Processor;
    state.counters["cpu floor ms"] = floor.Processor;
    state.counters["cpu times floor"] = game.Processor / floor.Processor;
}

// The whole game with a renderer, but without a window. Scripted frames follow each other without a pause, so authored
// waits cost next to nothing.
class RunningGame {
public:
    explicit RunningGame(bool isScripted = true) {
        SetLogLevel(LogLevel::Fatal);
        Folders folders = FindFolders();
        folders.Data = data.Path;
        engine.emplace(
            EngineOptions{.Folders = folders, .Output = EngineOptions::OutputKind::Pictures, .Scripted = isScripted});
        The<Audio>().Pause();  // a phone mixes the sounds on the side
    }

    // Until the first frame with pictures in it is ready to be drawn.
    void Start() {
        game.emplace(*engine);
        const auto isSplash = [](const View* view) { return view->TemplateName() == "SplashScreen"; };
        while (std::ranges::none_of(The<Interface>().OpenViews(), isSplash)) engine->Frame();
    }

    // A new player begins on a map.
    void FinishStart() {
        while (!Maybe<GameStateService>() || !The<GameStateService>().IsGameReady()) engine->Frame();
        while (Game().Has<LevelLoading>()) engine->Frame();
    }

    void GoHome() {
        Game().Create(HomeRequest{});
        Rest();
    }

    void Load(const WorldData& world) { Load(*ClassicMap(world)); }
    void Load(const MapData& map) {
        RequestMap(map, "bench", "bench");
        while (!Game().Has<LevelLoading>()) engine->Frame();
        while (!Game().Has<MapPopulated>() || Game().Has<LevelLoading>()) engine->Frame();
    }

    void Rest() {
        for (int frame = 0; frame < 90; ++frame) {
            engine->Frame();
            // As in a player's frames, which have time to spare.
            The<Fonts>().DrawNextExpected();
            The<Interface>().BuildNextTemplate();
        }
    }

    // Nine seconds: by then all expected letters are drawn and all templates are built.
    void RestLong() {
        for (int i = 0; i < 6; ++i) Rest();
    }

    // The median of whole frames that are drawn off the screen, in milliseconds.
    double DrawnFrame(const std::function<void()>& beforeEach = [] {}) {
        const Vec2 screen = The<Stage>().Screen();
        std::vector<double> frames;
        const auto frame = [&] {
            beforeEach();
            engine->Frame();
            The<Renderer>().Begin({static_cast<int>(screen.X), static_cast<int>(screen.Y)}, {});
            DrawFrame(The<Renderer>(), The<Stage>(), The<Interface>());
            glFinish();
        };
        while (frames.size() < 31) frames.push_back(Measure(frame).Wall);
        std::ranges::sort(frames);
        return frames[frames.size() / 2];
    }

    void Frame() { engine->Frame(); }
    void Resize(Vec2 pixels) { engine->Resize(pixels); }

private:
    TemporaryFolder data;
    std::optional<Engine> engine;
    std::optional<WholeGame> game;
};

const WorldData& World(std::size_t index) { return *Config<TrovaraConfig>().Worlds.at(index); }

// Measures an opening beside its floors. `leave` ends with nothing of it on the screen. A world is one that the opening
// loads whole, and `waits` are authored milliseconds that do not count.
void MeasureOpening(benchmark::State& state, RunningGame& game, const std::function<void()>& open,
                    const std::function<void()>& leave, const std::string& world = {}, double waits = 0) {
    const Names before = InterfaceInMemory();
    Cost opening = Measure(open);
    opening.Wall -= waits;
    Names shown = InterfaceInMemory();
    for (const std::string& name : before) shown.erase(name);
    Report(state, opening, Decode("interface", shown) + (world.empty() ? Cost{} : Decode(world)));
    state.counters["pictures"] = static_cast<double>(shown.size());

    leave();
    Pictures& pictures = The<Pictures>();
    pictures.ReleaseUnused();
    game.Frame();
    const Cost upload = Measure([&] {
        if (!world.empty()) pictures.LoadAhead(world);
        for (const std::string& name : shown) pictures.Find(name)->Prefetch();
        pictures.PrepareToDraw();
        pictures.FinishLoading();
    });
    if (!world.empty()) pictures.Unload(world);
    state.counters["floor with driver ms"] = upload.Wall;
    state.counters["times floor with driver"] = opening.Wall / upload.Wall;
    state.counters["cpu floor with driver ms"] = upload.Processor;
    state.counters["cpu times floor with driver"] = opening.Processor / upload.Processor;
}

void Start(benchmark::State& state) {
    for (auto _ : state) {
        std::optional<RunningGame> game;
        state.counters["engine ms"] = Measure([&] { game.emplace(); }).Wall;  // mostly the graphics driver
        MeasureOpening(
            state, *game, [&] { game->Start(); },
            [&] {
                state.counters["then playable ms"] = Measure([&] { game->FinishStart(); }).Wall;
                game->GoHome();
            });
    }
}

enum class From { Home, SameWorld, OtherWorld };

void LoadMap(benchmark::State& state, From from, bool isScripted) {
    for (auto _ : state) {
        RunningGame game(isScripted);
        game.Start();
        game.FinishStart();
        if (from == From::Home) game.GoHome();
        const WorldData& world = World(from == From::OtherWorld ? 1 : 0);
        MeasureOpening(
            state, game, [&] { game.Load(world); }, [&] { game.GoHome(); }, from == From::SameWorld ? "" : world.Id,
            isScripted ? 0 : 1000 * CustomLevelProvider::ScreenCovers);
    }
}

// The load includes packing the board.
void LoadJumbleBoard(benchmark::State& state) {
    for (auto _ : state) {
        RunningGame game;
        game.Start();
        game.FinishStart();
        game.GoHome();
        game.RestLong();
        const MapData& board = *Assets<MapData>().Find("jumble");
        MeasureOpening(state, game, [&] { game.Load(board); }, [&] { game.GoHome(); }, board.WorldData->Id);
    }
}

void Memory(benchmark::State& state, bool isAtHome) {
    for (auto _ : state) {
        RunningGame game;
        game.Start();
        game.FinishStart();
        game.GoHome();
        if (!isAtHome) game.Load(World(0));
        game.Rest();
        std::size_t total = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> total >> resident;
        state.counters["process MiB"] = static_cast<double>(resident) * 4096 / (1 << 20);
        state.counters["interface pictures"] = The<Pictures>().PagesOnDemand();
        state.counters["texture MiB"] = static_cast<double>(The<Pictures>().TextureBytes()) / (1 << 20);
        state.counters["texture aim MiB"] = isAtHome ? 96 : 256;
    }
}

// The snowy market has the most lights. The aim is 1.2 times the day's frame.
void NightFrame(benchmark::State& state) {
    for (auto _ : state) {
        RunningGame game;
        game.Start();
        game.FinishStart();
        const auto frameOf = [&game](const char* id) {
            game.Load(*Assets<MapData>().Find(id));
            game.Rest();
            return game.DrawnFrame();
        };
        const double day = frameOf("snow"), night = frameOf("snow-night");
        state.counters["day ms"] = day;
        state.counters["night ms"] = night;
        state.counters["times day"] = night / day;
    }
}

// Nanoseconds for each pixel of a map in a window of 1440 x 900, beside those of an upright strip of the same height.
void DesktopFrame(benchmark::State& state) {
    for (auto _ : state) {
        RunningGame game;
        game.Start();
        game.FinishStart();
        const auto perPixel = [&game](Vec2 screen) {
            game.Resize(screen);
            game.Rest();
            return game.DrawnFrame() * 1e6 / (screen.X * screen.Y);
        };
        state.counters["strip ns"] = perPixel({506, 900});
        state.counters["ns"] = perPixel({1440, 900});
    }
}

// The frames in which the page is built and its pictures are read.
void ChallengesOpening(benchmark::State& state) {
    for (auto _ : state) {
        RunningGame game;
        game.Start();
        game.FinishStart();
        The<AppContext>().Set<AllMapsUnlockedCheat>(true);
        game.GoHome();
        game.RestLong();
        const auto open = [&game](UiTab tab) {
            MoveMainMenuActiveTabTo(tab);
            for (int frame = 0; frame < 3; ++frame) game.Frame();
        };
        MeasureOpening(
            state, game, [&] { open(UiTab::Challenges); },
            [&] {
                open(UiTab::Home);
                game.Rest();
            });
    }
}

// Until the end of the frame that builds the cards, which also waits for their pictures.
View& OpenStore(RunningGame& game) {
    const GameEntity popup = CreateGamePopup("StorePopup");
    while (ListedProductIds().empty()) game.Frame();
    return *ViewOf<UiView>(popup);
}

void StoreOpening(benchmark::State& state) {
    for (auto _ : state) {
        RunningGame game;
        game.Start();
        game.FinishStart();
        game.GoHome();
        game.RestLong();
        MeasureOpening(
            state, game, [&] { OpenStore(game); },
            [&] {
                The<ModalService>().CloseAllPopups();
                game.Rest();
            });
        state.counters["opening again ms"] = Measure([&] { OpenStore(game); }).Wall;
    }
}

// Its floor is a frame of the store at rest.
void StoreScrolling(benchmark::State& state) {
    constexpr int Frames = 120;
    for (auto _ : state) {
        RunningGame game;
        game.Start();
        game.FinishStart();
        game.GoHome();
        const Widget list = OpenStore(game)["ScrollRect"];
        std::uint64_t allocations = 0;
        const auto run = [&](bool scrolls) {
            allocations = 0;
            return Measure([&] {
                for (int frame = 0; frame < Frames; ++frame) {
                    if (scrolls) list.SetScroll({0, static_cast<float>(frame) / Frames});
                    game.Frame();
                    allocations += The<FrameTimes>().Allocations();
                }
            });
        };
        game.Rest();
        run(true);  // loads the pictures of the lower cards
        game.Rest();
        const Cost scrolling = run(true);
        state.counters["allocations"] = static_cast<double>(allocations);
        Report(state, scrolling, run(false));
        state.counters["allocations at rest"] = static_cast<double>(allocations);

        // The times above leave out the drawing, which a player's frame includes.
        float position = 0;
        const double drawn = game.DrawnFrame([&] { list.SetScroll({0, position += 1.0f / Frames}); });
        state.counters["drawn, times resting"] = drawn / game.DrawnFrame();
    }
}

void RunOnce(benchmark::internal::Benchmark* bench) { bench->Iterations(1)->Unit(benchmark::kMillisecond); }
void RunFiveTimes(benchmark::internal::Benchmark* bench) {
    bench->Apply(RunOnce)->UseManualTime()->Repetitions(5)->DisplayAggregatesOnly();
}

BENCHMARK(Start)->Name("loading/start")->Apply(RunFiveTimes);
BENCHMARK_CAPTURE(LoadMap, home, From::Home, true)->Name("loading/map from home")->Apply(RunFiveTimes);
BENCHMARK_CAPTURE(LoadMap, same, From::SameWorld, true)->Name("loading/map of the same world")->Apply(RunFiveTimes);
BENCHMARK_CAPTURE(LoadMap, other, From::OtherWorld, true)->Name("loading/map of another world")->Apply(RunFiveTimes);
// What the player waits for: at 60 frames a second, after the loading screen has covered the game.
BENCHMARK_CAPTURE(LoadMap, real, From::Home, false)->Name("loading/map from home in real time")->Apply(RunFiveTimes);
BENCHMARK(LoadJumbleBoard)->Name("loading/jumble board from home")->Apply(RunFiveTimes);
BENCHMARK(NightFrame)->Name("map/drawn at night")->Apply(RunOnce);
BENCHMARK(DesktopFrame)->Name("map/drawn on a desktop")->Apply(RunOnce);
BENCHMARK(ChallengesOpening)->Name("home/opening the challenges")->Apply(RunFiveTimes);
BENCHMARK(StoreOpening)->Name("store/opening")->Apply(RunFiveTimes);
BENCHMARK(StoreScrolling)->Name("store/two seconds of scrolling")->Apply(RunOnce)->UseManualTime();
BENCHMARK_CAPTURE(Memory, home, true)->Name("loading/memory at home")->Apply(RunOnce);
BENCHMARK_CAPTURE(Memory, map, false)->Name("loading/memory on a map")->Apply(RunOnce);

}  // namespace
