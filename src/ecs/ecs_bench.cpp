// A map's items in the world of entities, beside bare loops over vectors that do the same work by hand.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdint>
#include <vector>

#include "ecs/contexts.h"
#include "ecs/subscriptions.h"

namespace {

// Times loading, unloading, frames and walks over the same kind of items twice: through the
// contexts, groups and listeners of the entity world, and over plain vectors. Map and BareMap are
// the two sides; a benchmark builds one, fills it with Load and then drives it. On the world's
// side declared events wait until Frame delivers them, so the loops call Frame after Load and
// Unload to keep one step's leftovers out of the next one's time.
constexpr int F = 1, AnyEvents = 100;  // places: events of the item itself, events of any item

// Each event declared here has a place of its own, since the world keeps its queues by place: 1 to
// 15 for events of the item itself, F + 14 being the last, and 100 to 104 for events of any item.
// A new event needs a free number.
struct Position {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Position", .Events = {{On::SelfAdded, F}}};
    float X = 0, Y = 0, Z = 0;
};
struct Size {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Size", .Events = {{On::SelfAdded, F + 1}}};
    float X = 1, Y = 1;
};
struct Angle {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Angle", .Events = {{On::SelfAdded, F + 2}}};
    float Value = 0;
};
struct Alpha {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Alpha", .Events = {{On::SelfAdded, F + 3}}};
    float Value = 1;
};
struct Order {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Order", .Events = {{On::SelfAdded, F + 4}}};
    int Layer = 0, Value = 0;
};
// Declares no events, so a new one has no event queue of its own to enter.
struct Picture {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Picture"};
    std::uint64_t Id = 0;
};
struct ItemId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ItemId"};
    std::int64_t Value = 0;
};
struct AreaIndex {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AreaIndex"};
    int Value = 0;
};
struct Item {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Item"};
};
struct Collectable {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Collectable", .Events = {{On::Added, AnyEvents}, {On::Removed, AnyEvents + 1}}};
};
struct Tinted {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Tinted", .Events = {{On::SelfAdded, F + 5}, {On::SelfRemoved, F + 6}}};
};
struct Shining {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Shining", .Events = {{On::SelfAdded, F + 7}, {On::SelfRemoved, F + 8}}};
};
// Not on a fresh item
struct Collected {
    // A fresh item lacks this record, so it matches the groups that exclude Collected. It is the
    // one type here with both kinds of event: two for listeners on the item, one for changes on
    // any item.
    static constexpr ecs::Row Row{
        .Context = In::Game,
        .Name = "Collected",
        .Events = {{On::SelfAdded, F + 9}, {On::SelfRemoved, F + 10}, {On::Added, AnyEvents + 2}}};
};
struct Hinted {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Hinted", .Events = {{On::SelfAdded, F + 11}, {On::SelfRemoved, F + 12}}};
};
struct Outlined {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Outlined", .Events = {{On::SelfAdded, F + 13}, {On::SelfRemoved, F + 14}}};
};
struct ItemsFound {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ItemsFound", .Unique = true, .Events = {{On::Added, AnyEvents + 3}}};
    int Value = 0;
};
struct TapRequest {
    // Ends::Entity takes the whole entity away at the clean-up, not just the record, so requests
    // made in one frame do not pile up over the next ones.
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TapRequest",
                                  .Events = {{On::Added, AnyEvents + 4}},
                                  .Cleanup = {Ends::Entity, 1}};
    float X = 0, Y = 0;
};

// What a view of an item listens to: twenty changes.
struct ItemView {
    Subscriptions Listening;
    int Changes = 0;

    void Watch(GameEntity item) {
        // Captures the address of this view, so a view must stay where it is while it listens. Map
        // gives Views its full size at the start and never lets it grow.
        const auto changed = [this] { ++Changes; };
        // Twenty subscriptions on one holder follow, as many as a ListenerBlock has room for.
        // Their order matters to BareBusyFrame, which picks its lists by the same numbers, counted
        // from 0.
        Listening.On<SelfAdded<Position>>(item, changed);
        Listening.On<SelfAdded<Size>>(item, changed);
        Listening.On<SelfAdded<Angle>>(item, changed);
        Listening.On<SelfAdded<Alpha>>(item, changed);
        Listening.On<SelfAdded<Order>>(item, changed);
        Listening.On<SelfAdded<Tinted>>(item, changed);
        Listening.On<SelfRemoved<Tinted>>(item, changed);
        Listening.On<SelfAdded<Shining>>(item, changed);
        Listening.On<SelfRemoved<Shining>>(item, changed);
        Listening.On<SelfAdded<Collected>>(item, changed);
        Listening.On<SelfRemoved<Collected>>(item, changed);
        Listening.On<SelfAdded<Hinted>>(item, changed);
        Listening.On<SelfRemoved<Hinted>>(item, changed);
        Listening.On<SelfAdded<Outlined>>(item, changed);
        Listening.On<SelfRemoved<Outlined>>(item, changed);
        Listening.On<SelfAdded<Destroyed>>(item, changed);
        Listening.On<Gone>(item, changed);
        // Position and Size are listened to a second time, so one such event makes two calls into
        // the same view.
        Listening.On<SelfAdded<Position>>(item, changed);
        Listening.On<SelfAdded<Size>>(item, changed);
        // The record sits on another entity. The item only holds the listener, which ends with it.
        Listening.On<Added<ItemsFound>>(item, changed);
    }
};

// Thirty groups, as the game's features have them over its items.
template <class... T>
void MakeGroups(GameContext& game) {
    (game.Group(All<Item, T>()), ...);
    (game.Group(All<Item, T>().template None<Destroyed>()), ...);
    (game.Group(All<T>().template None<Collected, Destroyed>()), ...);
}

struct Map {
    // Declared first and so destroyed last: the views and their subscriptions go while the worlds
    // still stand.
    Contexts All;
    std::vector<GameEntity> Items;
    std::vector<ItemView> Views;

    explicit Map(int count) : Views(count) {
        // Three groups for each of ten types, made before there are items, so that Load pays for
        // entering them. A fresh item has neither Hinted nor Outlined and enters 8 * 3 = 24 of the
        // thirty.
        MakeGroups<Position, Size, Angle, Alpha, Order, Collectable, Hinted, Outlined, Shining, Tinted>(All.Game);
        All.Game.Replace(ItemsFound{});
        // Keeps the growth of this vector out of the measured Load. Unload clears it, which leaves
        // the memory in place.
        Items.reserve(count);
    }
    void Load() {
        for (std::size_t i = 0; i < Views.size(); ++i) {
            const float at = static_cast<float>(i);
            // Twelve records in one Create, where adding them singly would take a step between
            // kinds for each. Item 120, for example, gets Order{1, 120} and, at fifty items to an
            // area, AreaIndex 2.
            Items.push_back(All.Game.Create(Position{at, at}, Size{}, Angle{}, Alpha{}, Order{1, int(i)}, Picture{i},
                                            ItemId{std::int64_t(i)}, AreaIndex{int(i) / 50}, Item{}, Collectable{},
                                            Tinted{}, Shining{}));
            Views[i].Watch(Items.back());
        }
    }
    void Unload() {
        for (GameEntity item : Items) item.Destroy();
        // The next Load appends, and item i must again stand beside view i.
        Items.clear();
    }
    void Frame() {
        // Events go first, so that listeners hear of a one-frame record such as TapRequest before
        // the clean-up ends it.
        All.Game.DeliverEvents();
        All.Game.CleanUp();
    }
};

// Loading and unloading meet memory that others used meanwhile.
void FlushCaches() {
    // 8 << 20 numbers of eight bytes are 64 MiB, made once and kept for later calls.
    static std::vector<std::uint64_t> others(8 << 20);
    // Eight numbers are 64 bytes, a usual cache line, so one write for each line is enough to push
    // older data out.
    for (std::size_t i = 0; i < others.size(); i += 8) ++others[i];
}

// Hands the library the seconds that run took, so that flushing and tidying in the same iteration
// do not count. This works only for benchmarks registered with UseManualTime, as Cold does. F is
// the type of the callable here and hides the constant above.
template <class F>
void Measure(benchmark::State& state, F run) {
    const auto begin = std::chrono::steady_clock::now();
    run();
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
}

void Load(benchmark::State& state) {
    Map map(state.range(0));
    for (auto _ : state) {
        FlushCaches();
        Measure(state, [&] { map.Load(); });
        // Delivers what the loading left waiting, outside the measured time. The Frame after
        // Unload does the same for the destruction.
        map.Frame();
        map.Unload();
        map.Frame();
    }
}

void Unload(benchmark::State& state) {
    Map map(state.range(0));
    for (auto _ : state) {
        map.Load();
        map.Frame();
        FlushCaches();
        Measure(state, [&] { map.Unload(); });
        map.Frame();
    }
}

void QuietFrame(benchmark::State& state) {
    Map map(600);
    map.Load();
    // Takes the events of loading out of the way, so that the loop meets frames in which nothing
    // has changed.
    map.Frame();
    for (auto _ : state) map.Frame();
}

void BusyFrame(benchmark::State& state) {
    Map map(600);
    map.Load();
    map.Frame();
    int frame = 0;
    for (auto _ : state) {
        for (int i = 0; i < 20; ++i) {
            // A window of twenty items that moves on each frame: frame 0 takes 0 to 19, frame 29
            // takes 580 to 599, and frame 30 starts over.
            GameEntity item = map.Items[(frame * 20 + i) % 600];
            item.Replace(Position{1, 2, 3});
            item.Set<Hinted>(frame % 2 == 0);
        }
        for (int i = 0; i < 5; ++i) map.All.Game.Create(TapRequest{1, 2});
        ++frame;
        map.Frame();
    }
}

void WalkEach(benchmark::State& state) {
    Map map(state.range(0));
    map.Load();
    // Looked up once, before the loop, so that the walk alone is timed. WalkGet asks for its group
    // in every iteration and pays for that too.
    const auto group = map.All.Game.Group(All<Item, Position, Size>());
    for (auto _ : state) {
        group.Each([](Position& position, const Size& size) {
            position.X += size.X;
            position.Y += size.Y;
        });
        // Makes the compiler treat memory as read here, so that it cannot drop or merge the writes
        // of the walk.
        benchmark::ClobberMemory();
    }
}

void WalkGet(benchmark::State& state) {
    Map map(state.range(0));
    map.Load();
    for (auto _ : state) {
        for (GameEntity item : map.All.Game.Group(All<Item, Position>())) {
            // The group does not promise a Size. Get relies on Load having given one to every
            // item, as it fails on an absent record.
            item.Get<Position>().X += item.Get<Size>().X;
        }
        benchmark::ClobberMemory();
    }
}

// ---- By hand

struct BareMap {
    using Listener = std::pair<void (*)(void*), void*>;

    // Item i is the i-th element of each of these vectors; nothing else ties its parts together.
    std::vector<Position> Positions;
    std::vector<Size> Sizes;
    std::vector<Angle> Angles;
    std::vector<Alpha> Alphas;
    std::vector<Order> Orders;
    std::vector<Picture> Pictures;
    std::vector<ItemId> Ids;
    std::vector<AreaIndex> Areas;
    std::vector<std::uint8_t> Flags;
    // Item numbers, standing in for the groups an item enters and the events its birth sets
    // waiting.
    std::vector<std::uint32_t> Groups[26], Changed[12];
    // By event, in the order of ItemView::Watch, and then by item.
    std::vector<Listener> Listeners[20];
    std::vector<int> Views;

    // Views has its full size from here on. The listeners keep pointers to its elements, which
    // growth would leave dangling.
    explicit BareMap(int count) : Views(count) {}
    void Load() {
        for (std::size_t i = 0; i < Views.size(); ++i) {
            const float at = static_cast<float>(i);
            Positions.push_back({at, at});
            Sizes.push_back({});
            Angles.push_back({});
            Alphas.push_back({});
            Orders.push_back({1, int(i)});
            Pictures.push_back({i});
            Ids.push_back({std::int64_t(i)});
            Areas.push_back({int(i) / 50});
            // The four lowest bits are set. The next one, 16, is what BareBusyFrame flips.
            Flags.push_back(15);
            for (auto& group : Groups) group.push_back(i);
            for (auto& changed : Changed) changed.push_back(i);
            for (auto& listeners : Listeners) {
                // A lambda without captures becomes a plain function pointer; the counter travels
                // beside it as void*.
                listeners.emplace_back([](void* view) { ++*static_cast<int*>(view); }, &Views[i]);
            }
        }
    }
    // Clearing keeps the capacity, so a later Load of the same size fills memory it already has.
    // Without it that Load would append a second set of items.
    void Unload() {
        Positions.clear();
        Sizes.clear();
        Angles.clear();
        Alphas.clear();
        Orders.clear();
        Pictures.clear();
        Ids.clear();
        Areas.clear();
        Flags.clear();
        for (auto& group : Groups) group.clear();
        for (auto& changed : Changed) changed.clear();
        for (auto& listeners : Listeners) listeners.clear();
    }
};

void BareLoad(benchmark::State& state) {
    BareMap map(state.range(0));
    for (auto _ : state) {
        FlushCaches();
        Measure(state, [&] { map.Load(); });
        map.Unload();
    }
}

void BareUnload(benchmark::State& state) {
    BareMap map(state.range(0));
    for (auto _ : state) {
        map.Load();
        FlushCaches();
        Measure(state, [&] { map.Unload(); });
    }
}

void BareQuietFrame(benchmark::State& state) {
    std::vector<int> changed[342 + 75];  // a list for each event and each end the game knows
    for (auto _ : state) {
        // Lets the compiler assume that the lists may have been filled. Otherwise it could see
        // that they are empty and drop the loops; so 342 + 75 = 417 lists are really looked at.
        benchmark::DoNotOptimize(changed);
        for (const auto& list : changed) {
            for (int item : list) benchmark::DoNotOptimize(item);
        }
    }
}

void BareBusyFrame(benchmark::State& state) {
    BareMap map(600);
    map.Load();
    std::vector<std::uint32_t> moved, hinted, requests;
    std::uint32_t frame = 0;
    for (auto _ : state) {
        for (std::uint32_t i = 0; i < 20; ++i) {
            const std::uint32_t item = (frame * 20 + i) % 600;
            map.Positions[item] = {1, 2, 3};
            moved.push_back(item);
            map.Flags[item] ^= 16;
            hinted.push_back(item);
        }
        for (int i = 0; i < 5; ++i) requests.push_back(i);
        ++frame;
        for (std::uint32_t item : moved) {
            // Lists 0 and 17 are the two subscriptions to SelfAdded<Position> in ItemView::Watch,
            // and list 11 below is SelfAdded<Hinted>. Twenty items thus make 60 calls a frame.
            for (int event : {0, 17}) map.Listeners[event][item].first(map.Listeners[event][item].second);
        }
        for (std::uint32_t item : hinted) map.Listeners[11][item].first(map.Listeners[11][item].second);
        // Emptied after the calls, or the next frame would call for these items again. The
        // capacity stays for reuse.
        moved.clear();
        hinted.clear();
        requests.clear();
        benchmark::ClobberMemory();
    }
}

void BareWalk(benchmark::State& state) {
    BareMap map(state.range(0));
    map.Load();
    for (auto _ : state) {
        for (std::size_t i = 0; i < map.Positions.size(); ++i) {
            // Sizes is read by the index of Positions without a check, as Load fills both alike.
            map.Positions[i].X += map.Sizes[i].X;
            map.Positions[i].Y += map.Sizes[i].Y;
        }
        benchmark::ClobberMemory();
    }
}

// For benchmarks that report their time through Measure. The number of iterations is fixed because
// the library would otherwise repeat until enough measured time had gathered, while the unmeasured
// flush makes each iteration take longer than it reports.
void Cold(benchmark::internal::Benchmark* benchmark) {
    benchmark->Arg(600)->Arg(6000)->UseManualTime()->Iterations(200)->Unit(benchmark::kMicrosecond);
}
BENCHMARK(Load)->Apply(Cold);
BENCHMARK(BareLoad)->Apply(Cold);
BENCHMARK(Unload)->Apply(Cold);
BENCHMARK(BareUnload)->Apply(Cold);
BENCHMARK(QuietFrame);
BENCHMARK(BareQuietFrame);
BENCHMARK(BusyFrame);
BENCHMARK(BareBusyFrame);
// The walks use the library's own timing and do not flush the caches, so after the first rounds
// they run over memory in recent use.
BENCHMARK(WalkEach)->Arg(600)->Arg(6000);
BENCHMARK(WalkGet)->Arg(600)->Arg(6000);
BENCHMARK(BareWalk)->Arg(600)->Arg(6000);

}  // namespace
