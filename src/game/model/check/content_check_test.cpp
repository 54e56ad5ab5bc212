/*
 * Runs CheckMaps once over a small set of records written as JSON files, nearly all with planted
 * mistakes, and compares the whole report with one expected text. The files are read and linked
 * through AssetFiles as real content would be, and the configs and templates are provided from
 * local objects. Table and EmptyRewardData stand in for a language and a reward kind. The reading
 * must report nothing, so that every line of the final text comes from CheckMaps itself.
 */
#include "game/model/check/content_check.h"

#include "app/assets/asset_files.h"
#include "app/config/test_config.h"
#include "base/files/files.h"
#include "base/records/fields.h"
#include "engine/canvas/language/texts.h"
#include "engine/frame/folders.h"
#include "engine/scene/templates.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/item_data.h"
#include "game/model/levels/area_unlocks_config.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/progression_data.h"
#include "game/model/worlds/premium_map_data.h"
#include "game/model/worlds/world_data.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace {

// A language held in memory. A key without a row gives null, which is how a missing translation
// appears. std::less<> lets Find look up a string_view without building a string first.
struct Table : Texts {
    std::map<std::string, std::string, std::less<>> Rows;
    const std::string* Find(std::string_view key) const override {
        const auto row = Rows.find(key);
        return row == Rows.end() ? nullptr : &row->second;
    }
};

// A reward kind whose CanGrant is false. GrantsNothing is therefore true for a line of this kind
// even when its Amount is above 0, as with the Amount of 1 in rewards/r.json.
struct EmptyRewardData : RewardData {
    std::string GetName() const override { return {}; }
    std::string GetIcon() const override { return {}; }
    void Grant(int, std::string_view) const override {}
    bool CanGrant() const override { return false; }
};
// The kind has no fields, which matches the empty object of "air" in reward-kinds/k.json.
template <class F>
void Fields(F&, EmptyRewardData&) {}

}  // namespace

TEST(ContentCheck, TellsWhereAMapCannotBePlayed) {
    // The process id keeps runs that happen at the same time from writing into each other's
    // folder.
    const std::string folder = testing::TempDir() + fmt::format("content_check_test.{}", getpid());
    const auto write = [&](const std::string& file, std::string_view text) {
        // WriteFile gets a path such as modes/m.json, so the folder for that kind of record has to
        // exist first.
        std::filesystem::create_directories(std::filesystem::path(folder + "/" + file).parent_path());
        WriteFile(folder + "/" + file, text);
    };
    // Where the lines break in these JSON texts matters: the report gives line numbers, so moving
    // a field to another line changes the expected text.
    write("modes/m.json",
          R"({"Classic": {"HasAreaUnlockRequirements": true, "AlwaysResetProgress": true, "ConfirmQuit": true,
                                          "UiItemsMaterial": "Gold", "Reward": "win", "UseSpawnItemsLimit": true,
                                          "SpawnItemsLimit": 3}, "Time": {"Id": "Time", "Type": "Time"}})");
    write("rewards/r.json", R"({"win": {"Rewards": [{"RewardData": "air", "Amount": 1}]}})");
    write("premium-maps/p.json", R"({"gold": {"WorldData": "sea"}})");
    write("reward-kinds/k.json", R"({"air": {}})");
    write("worlds/w.json", R"({"park": {"Id": "park", "Maps": ["park"]}, "sea": {"Id": "sea", "Maps": ["park"]}})");
    // World 'sea' lists this map too, though its WorldData is 'park'. The design places 'bell' and
    // 'crown' in 'lawn', leaves out 'fair', and misspells Batches in 'sea'. That makes 2 places in
    // all, below the SpawnItemsLimit of 3. 'crown' is missing from the item list, while 'key' is
    // listed but never placed.
    write("maps/m.json", R"({
        "park": {"Id": "park", "GameMode": "Classic", "WorldData": "park", "ItemsRef": "park",
            "Areas": ["lawn", "fair", "sea"],
            "LevelDesignVariants": [{"LevelContentJson": {"Areas": [
                {"Id": "lawn", "Batches": [{"Collectables": [{"Id": "bell"},
                    {"Id": "crown"}]}]},
                {"Id": "sea", "Batch": 1}]}}]}})");
    write("areas/a.json", R"({"lawn": {"Id": "lawn", "AreaTemplateRef": "lawn"},
                              "fair": {"Id": "fair", "AreaTemplateRef": "fair", "AreaPreviewAtlasRef": "fair"},
                              "sea": {"Id": "sea", "AreaTemplateRef": "lawn"}})");
    write("items/i.json",
          R"({"bell": {"Id": "bell", "LocName": "bell", "Template": "bell"}, "key": {"Id": "key", "LocName": "key"}})");
    write("item-lists/l.json", R"({"park": {"Items": ["bell", "key"]}})");
    // 'oak' is the one name that HasPicture refuses below, and 'Wobble' is a component that does
    // not exist, so this scenery causes two of the reported lines.
    write("scenery/fair.json", R"({"Background": "oak", "Props": [{"Picture": "elm", "Components": {"Wobble": {}}}]})");
    write("scenery/lawn.json", R"({"Background": "lawn", "Props": [{"Picture": "elm"}]})");

    AssetFiles assets;
    assets.Add<GameModeData>("modes");
    assets.Add<GameModeRewardData>("rewards");
    assets.AddKind<EmptyRewardData, RewardData>("reward-kinds");
    assets.Add<WorldData>("worlds");
    assets.Add<PremiumMapData>("premium-maps");
    assets.Add<MapData>("maps");
    assets.Add<AreaData>("areas");
    assets.Add<ItemData>("items");
    assets.Add<ItemListData>("item-lists");
    Problems problems;
    assets.Read({folder}, problems);
    // The first step asks for 3 finds, but the design offers only 2 before it, so playable area 2
    // never opens.
    const TestConfig<AreaUnlocksConfig> areaUnlocks({.UnlockRequirements_3_Areas_Default = {3, 1}});
    // Only Time is among the GameModes, while the progression below also has Classic. The reverse
    // gap is tested too: Time is on the progression, but world 'park' has no map of that mode.
    TrovaraConfig config{.GameModes = {{"Time"}}, .Worlds = {{"park"}, {"sea"}}};
    assets.Link(TypeOf<TrovaraConfig>(), &config, "config", problems);
    TrovaraPremiumMapsConfig premium{.PremiumMapDatas = {{"gold"}}};
    assets.Link(TypeOf<TrovaraPremiumMapsConfig>(), &premium, "config", problems);
    // The misspelled 'Batch' is already on disk here and still not reported, so it is CheckMaps
    // that finds it and not the reading. The same Problems object is used again below, and has to
    // be empty for the final comparison.
    ASSERT_EQ(problems.Text(), "");

    const Provide<const TrovaraConfig> configHere{config};
    const Provide<const TrovaraPremiumMapsConfig> premiumHere{premium};
    const TrovaraProgressionConfig progression{
        {{.ModesOnProgression = {{GameMode::Time, GameMode::Time}, {GameMode::Classic, GameMode::Classic}}}}};
    const Provide<const TrovaraProgressionConfig> progressionHere{progression};
    Provided<Templates> templates;
    Table german;
    // The names of area 'fair' and item 'key' are left out on purpose, and each gives a line about
    // German.
    for (const char* key : {"Worlds.park", "Worlds.sea", "Areas.lawn", "Areas.sea", "Objects.bell"}) {
        german.Rows[fmt::format("Trovara.{}.Name", key)] = "...";
    }
    german.Rows["Trovara.Modes.Time.Name"] = german.Rows["Trovara.Modes.Time.Text"] = "...";
    // OutOfReach gives the same answer whatever the map, which yields the line about 'bell' at
    // 640, 860. HasTemplate stays empty, and calling an empty std::function throws, so the test
    // relies on CheckMaps not calling it here.
    const MapTrials trials{
        .HasPicture = [](std::string_view name) { return name != "oak"; },
        .OutOfReach = [](const MapData&, int) { return std::vector<HiddenPlace>{{"bell", "lawn", 640, 860}}; }};
    CheckMaps(assets, {.Generated = folder}, {{"German", &german}}, trials, problems);
    // The folder is passed to the check, so it may go only after the check has returned.
    std::filesystem::remove_all(folder);

    // Cuts the temporary folder out of each path, since it differs from run to run. The 1 added to
    // the length is for the slash.
    std::string told = problems.Text();
    while (told.find(folder + "/") != told.npos) told.erase(told.find(folder + "/"), folder.size() + 1);
    // The comparison covers the order of the lines as well as their words, so a check that moves
    // within CheckMaps needs a change here.
    EXPECT_EQ(told, R"(maps/m.json:2: park: belongs to world 'sea'
worlds/w.json:1: park: has no map of mode Time, which is on its progression Default
areas/a.json:3: sea: needs an AreaPreviewAtlasRef, for the popup with which it opens
maps/m.json:7: Areas[1].Batch: AreaContentData has no such field, did you mean 'Batches'?
maps/m.json:6: park: design 0, area 'lawn': item 'crown' is not in the item list
maps/m.json:4: park: design 0 has no area 'fair'
item-lists/l.json:1: park: item 'key' is nowhere in design 0 of map 'park'
maps/m.json:2: park: design 0 has 2 places, fewer than the limit of 3
maps/m.json:3: park: playable area 2 never opens: it needs 3 finds, but only 2 can be made before
maps/m.json:5: park: design 0, area 'lawn': no tap finds 'bell' at 640, 860
modes/m.json:3: Classic: is on a progression, but not among the GameModes of config/Trovara.json
modes/m.json:1: Classic: needs a ConfirmQuitMessage, because the finds are lost
modes/m.json:2: Classic: there is no look 'Gold' for pictures
rewards/r.json:1: win: grants nothing: it needs Rewards and a ChestDisplay
rewards/r.json:1: win: the line 'air' grants nothing
premium-maps/p.json:1: gold: has no item: it needs PremiumItemCurrencyData and PremiumItemCollectableTemplate
premium-maps/p.json:1: gold: needs at least one item to unlock
premium-maps/p.json:1: gold: has no product
items/i.json:1: key: has no Template
items/i.json:1: key: has no text 'Trovara.Objects.key.Name' in German
scenery/fair.json:1: elm: there is no component 'Wobble'
areas/a.json:2: fair: its scenery shows 'oak', which is no picture
areas/a.json:2: fair: has no text 'Trovara.Areas.fair.Name' in German)");
}
