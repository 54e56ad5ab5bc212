// Whatever is going on when the player leaves a map, nothing of it reaches the next one.
#include <gtest/gtest.h>

#include <map>

#include "app/assets/assets.h"
#include "base/core/enums.h"
#include "base/files/files.h"
#include "base/records/type.h"
#include "engine/script/script_player.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/chests/progress_chest.h"
#include "game/economy/inventory/inventory.h"
#include "game/liveops/events/event_records.h"
#include "game/map/map_queries.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/worlds/world_data.h"
#include "game/modes/pvp/pvp_records.h"
#include "testing/test_game.h"

namespace {

// All other modes begin with their map alone.
const std::map<GameMode, std::string> Entrances{
    {GameMode::TimeLimitedEvent, "tap tab Events\nwait 1\ntap card TLE_Weekend\ntap PlayButton\nwait 3\n"},
    {GameMode::Jumble, "tap card jumble\nwait 3\ngo-on\nwait 3\n"},
    {GameMode::Pvp, "tap card duel-1\ntap ConfirmButton\nwait 9\n"},
    {GameMode::Journey, "tap tab Journey\nwait 1\ntap PlayButton\ntap StartButton\ngo-on\n"},
    {GameMode::SkelvarFest, "drag 540 900 540 1600 0.3\nwait 1\ntap RaceButton\nwait 9\n"},
};

// Gives one map id per mode. emplace ignores a key that is already there, so of several maps with
// the same mode the first in asset order stays. A mode without a map gets no entry and is not
// played.
std::map<GameMode, std::string> FirstMaps() {
    std::map<GameMode, std::string> maps;
    for (const auto& [key, map] : Assets<MapData>()) maps.emplace(map.GameMode->Type, map.Id);
    return maps;
}

bool HasEffect(ConsumableType booster) {
    if (booster != ConsumableType::MagnifyingGlass) return IsBoosterActive(booster);
    return !Game().Group(All<HintTarget>().None<Destroyed>()).IsEmpty();
}

// Uses the booster in place of one that runs.
bool Use(ScriptCall& call) {
    ConsumableType booster{};
    FromText(TypeOf<ConsumableType>(), &booster, call.Word(0, "the booster"));
    // The command spreads over frames 0 to 6 and returns false until the last. The running booster
    // ends in frame 0, the new one is asked for in frame 3 and the result is read in frame 6, so
    // each step has three frames to take effect.
    if (call.Frame == 0) EndActiveBooster();
    if (call.Frame == 3) {
        AddConsumable(booster, 1, "test");
        Game().Create(UseBoosterRequest{FindBooster(booster)});
    }
    if (call.Frame < 6) return false;
    // The effect is checked only if a mode is given as the second word. The calls that merely
    // leave boosters running before the way home pass the booster alone.
    if (call.Count() > 1) EXPECT_TRUE(HasEffect(booster)) << NameOf(booster) << " after " << call.Word(1, "a mode");
    return true;
}

bool ClickOne(ScriptCall&) {
    // Sets the click record directly, without a finger or a camera. With nothing left to find it
    // does nothing and still ends the command.
    const std::vector<GameEntity> items = ItemsToFindOnUnlockedAreas();
    if (!items.empty()) items.front().Set<CollectableClicked>(true);
    return true;
}

// What the player has opened, and what analytics reports of the last match and event.
bool MayOutliveMaps(GameEntity entity) {
    return entity.Has<ProgressChestFeatureUnlocked>() || entity.Has<TimeLimitedEventsSeen>() ||
           entity.Has<TimeLimitedEventTracking>() || entity.Has<TimeLimitedEventCurrentLevel>() ||
           entity.Has<PvpActiveGameState>();
}

ecs::TypeSet AllRecords() {
    ecs::TypeSet all;
    for (const GameEntity entity : Game().Entities()) {
        entity.Home().RecordsOf(entity.Id()).Each([&](int bit) {
            // Flip turns a bit over, so a type is flipped only on its first appearance. Without
            // the test, a type held by two entities would be switched on and off again and be
            // missing from the set.
            if (!all.Has(bit)) all.Flip(bit);
        });
    }
    return all;
}

TEST(MapEnd, LeavesNoRecordAndNoBrokenBooster) {
    const TemporaryFolder folder;
    WriteFile(folder.Path / "remote.json", R"({"DailyBonus_IsEnabled": false, "TrovaraWelcomeBack_IsEnabled": false})");
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());

    const std::string middle = "use Compass\nwait 0.3\nuse Lantern\nwait 0.3\nuse Darts\nclick-one\nwait 0.1\n";
    const std::string home = "go-home\nwait 2\ngo-on\n";
    // An event is running, and all modes are open.
    std::string script = "set-clock 2027-01-02T09:00:00\ngo-on\ncheat Trovara \"Complete all maps\"\nwait 1\n" + home +
                         "cheat \"Journey Mode\" UnlockJourneyMode\ncheat \"Skelvar Fest\" UnlockSkelvarFest\n"
                         "cheat Currency.Coins \"Coins balance\" 1000\nload-map park\ngo-on\n" +
                         middle + home + "remember-home\n";
    // Each mode is entered, left in the middle and checked at home. Then the boosters are tried on
    // the station map, to see that they still work after that mode.
    for (const auto& [mode, map] : FirstMaps()) {
        const std::string name(NameOf(mode));
        const auto entrance = Entrances.find(mode);
        script += entrance == Entrances.end() ? fmt::format("open-map {}\nwait 2\ngo-on\n", map) : entrance->second;
        script += middle + home + fmt::format("expect-home {}\nload-map station\nwait 1\n", name);
        for (const char* booster : {"Compass", "Lantern", "Darts", "MagnifyingGlass"}) {
            script += fmt::format("use {} {}\n", booster, name);
        }
        script += home;
    }

    ScriptPlayer player(game.Runs, ParseScript(script, "script"), folder.Path);
    AddAllCommands(player);
    player.AddCommand("use", Use);
    player.AddCommand("click-one", ClickOne);
    ecs::TypeSet atHome;
    player.AddCommand("remember-home", [&](ScriptCall&) {
        // Taken after the park map was played and left, so types that stay behind from a first map
        // count as known. The set holds types only, so neither owners nor numbers of entities are
        // compared.
        atHome = AllRecords();
        return true;
    });
    player.AddCommand("expect-home", [&](ScriptCall& call) {
        for (const GameEntity entity : Game().Entities()) {
            // The types of an entity must all be in atHome. With A and C at home, an entity with A
            // and B fails because of B.
            EXPECT_TRUE(MayOutliveMaps(entity) || atHome.Covers(entity.Home().RecordsOf(entity.Id())))
                << Describe(entity) << " is left of " << call.Word(0, "the mode");
        }
        return true;
    });
    EXPECT_EQ(game.Runs.Run(), 0);
}

}  // namespace
