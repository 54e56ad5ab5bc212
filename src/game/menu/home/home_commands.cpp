#include "game/menu/home/home_commands.h"

#include "app/device/taptic_feedback.h"
#include "app/startup/registry.h"
#include "base/records/json.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/theme.h"
#include "engine/script/script_player.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/inventory/inventory.h"
#include "game/level/navigation/home_records.h"
#include "game/map/music/music_records.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

namespace {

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

template <class F>
void Fields(F& f, WorldLine& w) {
    f("id", w.Id);
    f("unlocked", w.Unlocked);
    f("completed", w.Completed);
}
template <class F>
void Fields(F& f, SettingsLine& s) {
    f("music", s.Music);
    f("sound", s.Sound);
    f("vibration", s.Vibration);
    f("language", s.Language);
    f("theme", s.Theme);
}
template <class F>
void Fields(F& f, PlayerLine& p) {
    f("coins", p.Coins);
    f("consumables", p.Consumables);
    f("worlds", p.Worlds);
    f("settings", p.Settings);
}

std::string PrintPlayer() {
    PlayerLine line{.Coins = static_cast<int>(MainCurrencyBalance()),
                    .Settings = {.Music = !The<GameContext>().Has<MusicMuted>(),
                                 .Sound = !The<AudioService>().IsMuted(),
                                 .Vibration = IsVibrationEnabled(),
                                 .Language = The<LocalizationService>().Language(),
                                 .Theme = The<Interface>().CurrentTheme().Palette()}};
    for (const WorldData* world : WorldsOnProgression(ProgressionType::Default)) {
        line.Worlds.push_back(
            {world->Id, IsUnlocked(*world), IsModeCompleted(*world, GameMode::Classic, ProgressionType::Default)});
    }
    for (const InventoryCategoryData& category : The<GameContext>().Get<Inventory>().Value.Categories) {
        for (const InventoryEntryData& entry : category.Entries) line.Consumables[entry.Id] = entry.Count;
    }
    return WriteJson(line);
}

bool GoHome(ScriptCall& call) {
    if (call.Frame == 0) The<GameContext>().Create(HomeRequest{});
    return call.Frame == 2;
}

}  // namespace

void AddHomeCommands(Registry& registry) {
    registry.AddCommand("go-home", GoHome);
    registry.AddPrint("player", PrintPlayer);
}
