/*
 * Gives scripts four commands and two prints. A command returns whether it is done; until then it
 * is called again with a higher Frame, so waiting means returning false. Unknown worlds, modes and
 * boosters end in Fail. The prints copy the state of the map or the player into plain line
 * structs, whose Fields overloads name the JSON keys that WriteJson puts out.
 */
#include "game/commands.h"

#include "app/assets/assets.h"
#include "app/data/wallet.h"
#include "app/device/taptic_feedback.h"
#include "base/core/error.h"
#include "base/records/fields.h"
#include "base/records/json.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/theme.h"
#include "engine/script/script_player.h"
#include "game/economy/inventory/inventory.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/music/music_records.h"
#include "game/menu/home/home_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

namespace {

// Found and Total are counted by PrintMap, item by item, and not read from the area.
struct AreaLine {
    std::string Id;
    bool Locked = false;
    int Found = 0, Total = 0;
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
    std::vector<AreaLine> Areas;
    std::vector<ItemLine> Items;
};
struct WorldLine {
    std::string Id;
    bool Unlocked = false, Completed = false;
};
struct SettingsLine {
    bool Music = false, Sound = false, Vibration = false;
    std::string Language, Theme;
};
struct PlayerLine {
    int Coins = 0;
    OrderedMap<std::string, int> Consumables;
    std::vector<WorldLine> Worlds;
    SettingsLine Settings;
};

// The quoted names here and in the overloads below are what a reader of the output sees, so
// renaming one changes the output for scripts. A new member of a line struct needs an entry here
// to be printed.
template <class F>
void Fields(F& f, AreaLine& a) {
    f("id", a.Id), f("locked", a.Locked), f("found", a.Found), f("total", a.Total);
}
template <class F>
void Fields(F& f, ItemLine& i) {
    f("id", i.Id), f("found", i.Found), f("x", i.X), f("y", i.Y);
}
template <class F>
void Fields(F& f, MapLine& m) {
    f("id", m.Id), f("mode", m.Mode), f("found", m.Found), f("total", m.Total), f("complete", m.Complete);
    f("areas", m.Areas), f("items", m.Items);
}
template <class F>
void Fields(F& f, WorldLine& w) {
    f("id", w.Id), f("unlocked", w.Unlocked), f("completed", w.Completed);
}
template <class F>
void Fields(F& f, SettingsLine& s) {
    f("music", s.Music), f("sound", s.Sound), f("vibration", s.Vibration);
    f("language", s.Language), f("theme", s.Theme);
}
template <class F>
void Fields(F& f, PlayerLine& p) {
    f("coins", p.Coins), f("consumables", p.Consumables), f("worlds", p.Worlds), f("settings", p.Settings);
}

std::string PrintMap() {
    const GameContext& game = The<GameContext>();
    const MapData* map = CurrentMap();
    // Until the map is populated its items cannot be counted, so an empty object is printed, the
    // same as without a map.
    if (!map || !game.Has<MapPopulated>()) return "{}";
    MapLine line{.Id = map->Id,
                 .Mode = ModeOf(*map).Id,
                 .Found = FoundCount(),
                 .Total = ItemsCount(),
                 .Complete = game.Has<MapComplete>()};
    for (const GameEntity area : game.Group(Areas)) {
        // The reference stays valid through the inner loop, since no area is added to the vector
        // meanwhile.
        AreaLine& added = line.Areas.emplace_back(area.Get<AreaId>().Value, area.Has<AreaLocked>());
        for (const GameEntity item : ItemsInArea(added.Id)) {
            ++added.Total;
            // Adds 1 for a found item and 0 for another: three items with one found give found 1
            // and total 3.
            added.Found += item.Has<Collected>();
        }
    }
    for (const GameEntity item : game.Group(Items)) {
        const Vec3 at = item.Get<Position3>().Value;
        // Only X and Y are printed; the depth is dropped.
        line.Items.push_back({item.Get<ItemId>().Value, item.Has<Collected>(), at.X, at.Y});
    }
    return WriteJson(line);
}

std::string PrintPlayer() {
    // Music and sound are kept as muted flags and printed the other way round, so true means that
    // they can be heard.
    PlayerLine line{.Coins = The<Wallet>().Balance("GC"),
                    .Settings = {.Music = !The<GameContext>().Has<MusicMuted>(),
                                 .Sound = !The<AudioService>().IsMuted(),
                                 .Vibration = IsVibrationEnabled(),
                                 .Language = The<LocalizationService>().Language(),
                                 .Theme = The<Interface>().CurrentTheme().Palette()}};
    // Worlds are listed by the default progression, and completed refers to their classic mode
    // there.
    for (const WorldData* world : WorldsOnProgression(ProgressionType::Default)) {
        line.Worlds.push_back(
            {world->Id, IsUnlocked(*world), IsModeCompleted(*world, GameMode::Classic, ProgressionType::Default)});
    }
    for (const InventoryCategory& category : The<GameContext>().Get<Inventory>().Value.Categories) {
        // Entries of all categories land in one map, keyed by Id, so an Id that occurs twice shows
        // the later count.
        for (const InventoryEntry& entry : category.Entries) line.Consumables[entry.Id] = entry.Count;
    }
    return WriteJson(line);
}

// Reads the first word of the call as a world. Fail must not return, as the pointer is
// dereferenced below. WaitsFor is set for both commands that use this, so it names the map they
// wait for.
const WorldData& WorldNamed(ScriptCall& call) {
    const std::string& id = call.Word(0, "the world");
    const WorldData* world = FindWorld(id);
    if (!world) Fail("there is no world '{}'", id);
    call.WaitsFor = fmt::format("map '{}'", id);
    return *world;
}

// As if its card had been tapped; done when the items are there.
class LoadMap {
public:
    bool operator()(ScriptCall& call) {
        const WorldData& world = WorldNamed(call);
        const GameContext& game = The<GameContext>();
        // One LoadMap object serves each load-map of a script, so what the previous call left
        // behind is cleared on the first frame.
        if (call.Frame == 0) askedAt = -1;
        // Asks once, on the first frame without a running load. If another map is still loading
        // until frame 7, the request is made then and askedAt becomes 7.
        if (askedAt < 0 && !game.Has<LevelLoading>()) {
            wanted = ClassicMap(world);
            The<GameContext>().Create(LoadMapRequest{.MapData = wanted,
                                                     .Options = {.GameModeOverride = ModeOf(call)},
                                                     .TrackingInfo = {"script", "progression"}});
            askedAt = call.Frame;
        }
        // Two frames must pass after asking: asked on frame 0, it can be done on frame 2 at the
        // earliest. If the wanted map is already open and populated, the other conditions hold at
        // once, and the command would end before the request was taken up.
        return askedAt >= 0 && call.Frame > askedAt + 1 && CurrentMap() == wanted && !game.Has<LevelLoading>() &&
               game.Has<MapPopulated>();
    }

private:
    // Null: its own.
    static const GameModeData* ModeOf(const ScriptCall& call) {
        // The mode is the optional second word of the command.
        if (call.Count() < 2) return nullptr;
        const std::string& key = call.Word(1, "a mode");
        const GameModeData* mode = Assets<GameModeData>().Find(key);
        if (!mode) Fail("there is no mode '{}'", key);
        return mode;
    }

    const MapData* wanted = nullptr;
    int askedAt = -1;  // the frame; while another map is loaded it would be refused
};

bool Give(ScriptCall& call) {
    const std::string& key = call.Word(0, "a booster");
    const BoosterData* booster = Assets<BoosterData>().Find(key);
    if (!booster) Fail("there is no booster '{}'", key);
    // A fraction in the number is cut off by the cast.
    AddConsumable(booster->Type, static_cast<int>(call.Number(1, "how many")));
    return true;
}

// Whatever comes of it.
bool AskForMap(ScriptCall& call) {
    // Unlike load-map this goes through RequestMap and is done once the request is made, whether
    // or not a map opens.
    const WorldData& world = WorldNamed(call);
    if (The<GameContext>().Has<LevelLoading>()) return false;  // it would be refused
    RequestMap(*ClassicMap(world), "script", "progression");
    return true;
}

bool GoHome(ScriptCall& call) {
    // The request is made on the first frame only, as this runs again on frames 1 and 2. The
    // command ends on frame 2 without checking that home is open.
    if (call.Frame == 0) The<GameContext>().Create(HomeRequest{});
    return call.Frame == 2;
}

}  // namespace

void AddGameCommands(ScriptPlayer& player) {
    // LoadMap is passed as an object because it keeps state between frames; the other commands are
    // plain functions.
    player.AddCommand("load-map", LoadMap());
    player.AddCommand("ask-for-map", AskForMap);
    player.AddCommand("go-home", GoHome);
    player.AddCommand("give", Give);
    player.AddPrint("map", PrintMap);
    player.AddPrint("player", PrintPlayer);
}
