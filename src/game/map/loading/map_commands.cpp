/*
 * Gives scripts commands that load or request a map, and prints that report on the map in play or
 * on all maps. A command is called again on later frames until it returns true, and first waits
 * for the level provider to exist. LoadMap creates a request record and then watches the game
 * context until the map is populated, while AskForMap is done as soon as it has asked. The prints
 * fill plain structs, whose Fields overloads give the JSON names.
 */
#include "game/map/loading/map_commands.h"

#include "app/assets/assets.h"
#include "app/startup/registry.h"
#include "base/core/error.h"
#include "base/records/json.h"
#include "base/records/raw_json.h"
#include "engine/script/script_player.h"
#include "game/map/level_timer_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/modals/modal_service.h"

namespace {

// PrintMap fills this and ItemLine by position, so the order of their members matters.
struct AreaLine {
    std::string Id;
    bool Locked = false;
    int Found = 0, Total = 0;
    std::string Completed;  // when, or empty
};
struct ItemLine {
    std::string Id;
    bool Found = false;
    float X = 0, Y = 0;
};
struct MapLine {
    std::string Id, Mode;
    int Found = 0, Total = 0;
    bool Complete = false;
    // Stays null in the output when there is no level timer, which tells that case from a timer at
    // zero.
    RawJson Timer{"null"};  // seconds
    int Places = 0, Masks = 0;
    std::vector<AreaLine> Areas;
    std::vector<ItemLine> Items;
};

template <class F>
void Fields(F& f, AreaLine& a) {
    f("id", a.Id);
    f("locked", a.Locked);
    f("found", a.Found);
    f("total", a.Total);
    f("completed", a.Completed);
}
template <class F>
void Fields(F& f, ItemLine& i) {
    f("id", i.Id);
    f("found", i.Found);
    f("x", i.X);
    f("y", i.Y);
}
template <class F>
void Fields(F& f, MapLine& m) {
    f("id", m.Id);
    f("mode", m.Mode);
    f("found", m.Found);
    f("total", m.Total);
    f("complete", m.Complete);
    f("timer", m.Timer);
    f("places", m.Places);
    f("masks", m.Masks);
    f("areas", m.Areas);
    f("items", m.Items);
}

std::string PrintMap() {
    const GameContext& game = Game();
    const MapData* map = CurrentMap();
    // The items are not settled while a map is being populated, so an empty object is printed
    // until MapPopulated is set.
    if (!map || !game.Has<MapPopulated>()) return "{}";
    MapLine line{.Id = map->Id,
                 .Mode = ModeOf(*map).Id,
                 .Found = FoundCount(),
                 .Total = ItemsCount(),
                 .Complete = game.Has<MapComplete>(),
                 .Places = static_cast<int>(game.Group(All<GenericCollectable>().None<Destroyed>()).Count()),
                 .Masks = static_cast<int>(game.Group(All<Mask>().None<Destroyed>()).Count())};
    if (game.Has<LevelTimer>()) line.Timer.Text = WriteJson(game.Get<LevelTimer>().Value);
    for (const GameEntity area : game.Group(AreaMatcher)) {
        // The reference is good for this round only, since the next emplace_back may move the
        // elements.
        AreaLine& added = line.Areas.emplace_back(area.Get<AreaId>().Value, area.Has<AreaLocked>());
        for (const GameEntity item : ItemsInArea(added.Id)) {
            ++added.Total;
            // A bool adds 0 or 1: an area with three items, two of them collected, gets total 3
            // and found 2.
            added.Found += item.Has<Collected>();
        }
        if (area.Has<AreaComplete>()) added.Completed = ToText(saved::AreaCompletedDateTime[added.Id].Get());
    }
    for (const GameEntity item : game.Group(CollectableItemsMatcher)) {
        const Vec3 at = item.Get<Position3>().Value;
        line.Items.push_back({item.Get<ItemId>().Value, item.Has<Collected>(), at.X, at.Y});
    }
    return WriteJson(line);
}

struct MapStateLine {
    std::string Mode, World;
    bool Unlocked = false;
    int Completed = 0;
};
template <class F>
void Fields(F& f, MapStateLine& m) {
    f("mode", m.Mode);
    f("world", m.World);
    f("unlocked", m.Unlocked);
    f("completed", m.Completed);
}

std::string PrintMaps() {
    std::string members;
    for (const auto& [key, map] : Assets<MapData>()) {
        const MapStateLine line{map.GameMode->Id, map.WorldData->Id, IsUnlocked(map), CompletedCount(map)};
        // Put together by hand because the keys are the map ids; the comma is left out before the
        // first member.
        members += fmt::format("{}{}:{}", members.empty() ? "" : ",", WriteJson(map.Id), WriteJson(line));
    }
    return "{" + members + "}";
}

// A script may begin with a map, while the app is still starting.
bool HasGameStarted(ScriptCall& call) {
    call.WaitsFor = "the game to start";
    return Maybe<CustomLevelProvider>() != nullptr;
}

const WorldData& WorldNamed(ScriptCall& call) {
    const std::string& id = call.Word(0, "the world");
    const WorldData* world = FindWorld(id);
    // Fail does not return, so the dereference below never meets null.
    if (!world) Fail("there is no world '{}'", id);
    call.WaitsFor = fmt::format("map '{}'", id);
    return *world;
}

const MapData& ClassicMapNamed(ScriptCall& call) { return *ClassicMap(WorldNamed(call)); }

const MapData& MapNamed(ScriptCall& call) {
    const std::string& id = call.Word(0, "the map");
    call.WaitsFor = fmt::format("map '{}'", id);
    for (const auto& [key, map] : Assets<MapData>()) {
        // Compares the map's own id, not the key under which the assets hold it.
        if (map.Id == id) return map;
    }
    Fail("there is no map '{}'", id);
}

// Loads a map as a tap on its card would, and waits until its items are there. No card can be tapped under a popup, so
// those of the home screen are closed first; a map takes its own away.
class LoadMap {
public:
    using Lookup = const MapData& (*)(ScriptCall&);
    explicit LoadMap(Lookup lookup) : lookup(lookup) {}

    bool operator()(ScriptCall& call) {
        // askedAt outlives a call, so the first frame of a call clears it. Otherwise a second load
        // would take the earlier request for its own and send none.
        if (call.Frame == 0) askedAt = -1;
        if (!HasGameStarted(call)) return false;
        const MapData* wanted = &lookup(call);
        const GameContext& game = Game();
        // The request is sent once, on the first frame without a running load; during a load it
        // would be refused.
        if (askedAt < 0 && !game.Has<LevelLoading>()) {
            if (!IsPlayingMap()) The<ModalService>().CloseAllPopups();
            Game().Create(LoadMapRequest{.MapData = wanted,
                                         .Options = {.GameModeOverride = ModeOf(call)},
                                         .TrackingInfo = {"script", "progression"}});
            askedAt = call.Frame;
        }
        // If the wanted map is already in play, the other conditions can hold before the request
        // has been handled. Asked at frame 10, the call ends at frame 12 at the earliest, which
        // leaves time for the load to begin.
        return askedAt >= 0 && call.Frame > askedAt + 1 && CurrentMap() == wanted && !game.Has<LevelLoading>() &&
               game.Has<MapPopulated>();
    }

private:
    // Null means the map's own mode.
    static const GameModeData* ModeOf(const ScriptCall& call) {
        if (call.Count() < 2) return nullptr;
        const std::string& key = call.Word(1, "a mode");
        const GameModeData* mode = Assets<GameModeData>().Find(key);
        if (!mode) Fail("there is no mode '{}'", key);
        // Holds for open-map too: there such a map is named itself, and no mode is passed.
        if (mode->Type == GameMode::Jumble) Fail("the mode '{}' needs its own map; use open-map", key);
        return mode;
    }

    Lookup lookup;
    int askedAt = -1;  // the frame of the request, which waits until no other map is loading
};

// Requests a map without waiting for the result.
bool AskForMap(ScriptCall& call) {
    if (!HasGameStarted(call)) return false;
    // Looked up before the check for a running load, so that a wrong world fails at once and not
    // after the wait.
    const WorldData& world = WorldNamed(call);
    if (Game().Has<LevelLoading>()) return false;  // it would be refused
    RequestMap(*ClassicMap(world), "script", "progression");
    return true;
}

}  // namespace

void AddMapCommands(Registry& registry) {
    // One class with two lookups: load-map takes a world's id and finds its classic map, open-map
    // takes a map's own id.
    registry.AddCommand("load-map", LoadMap(ClassicMapNamed));
    registry.AddCommand("open-map", LoadMap(MapNamed));
    registry.AddCommand("ask-for-map", AskForMap);
    registry.AddPrint("map", PrintMap);
    registry.AddPrint("maps", PrintMaps);
}
