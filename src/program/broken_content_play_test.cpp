// Content with which no map can be played: the game and the content check both name the mistake, and neither crashes.
#include <gtest/gtest.h>

#include <atomic>

#include "app/config/app_config.h"
#include "app/config/config.h"
#include "app/config/loaders.h"
#include "app/hub/fendral_service.h"
#include "app/loading/loader.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "engine/script/script_player.h"
#include "program/content_tools.h"
#include "testing/test_game.h"
#include "ui/screens/settings_sections.h"
#include "ui/sound/sounds.h"

namespace fs = std::filesystem;

namespace {

// One edit of a content file and the message it must lead to. A case with a single message leaves
// out CheckSays, which then takes the value of GameSays. Cases that are merely handed to Edit give
// an empty message, since Edit does not read it.
struct Case {
    const char* File;         // below "content" or "made"
    std::string_view Before;  // the text that is replaced; empty for the whole file
    std::string_view After;
    const char* GameSays;
    const char* CheckSays = GameSays;
};
// Most cases expect the same words from both sides. The first does not: its text breaks off inside
// a string, so the check reports the syntax, while the game reports the component that it could
// not find.
const Case Cases[] = {
    {"content/things/Trovara Camera.json", "", R"({"Compon)", "has no component 'Camera'", "a text does not end"},
    {"content/things/Collectable.json", "", "{}", "has no component 'CollectableView'"},
    {"content/config/TrovaraProgression.json", "", "{}", "has no default progression"},
    {"made/records/config/Trovara.json", "", R"({"Worlds": []})", "Worlds is empty"},
    {"made/records/areas/park.json", "", "{}", "it has no areas", "needs a mode, a world and areas"},
    {"made/records/areas/park.json", R"("x":0)", R"("x":-1000000000)", "is outside the grid"},
    {"made/records/areas/park.json", R"("AreaPreviewAtlasRef":"card-area-fair",)", "",
     "Area fair has template ref null park/fair, preview null True", "needs an AreaPreviewAtlasRef"},
    {"content/interface/start.ui", "  picture logo", "  pictur logo", "there is no widget 'pictur'"},
};

// Makes real folders and links just the files, so that a file can be replaced in the copy without
// touching the original. The parent of `to` must exist, because create_directory makes a single
// level. `from` should be an absolute path: a relative link target would be looked up from the
// folder of the link.
void LinkFiles(const fs::path& from, const fs::path& to) {
    fs::create_directory(to);
    for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
        const fs::path link = to / entry.path().filename();
        if (entry.is_directory()) {
            LinkFiles(entry, link);
        } else {
            fs::create_symlink(entry, link);
        }
    }
}

// Links to the real files.
Folders LinkedCopy(const fs::path& root) {
    const Folders real = FindFolders();
    // The data folder is made empty and is not linked, so a test begins as a new player and writes
    // no saves into the real one.
    const Folders copy{root / "content", root / "made", root / "data"};
    LinkFiles(real.Content, copy.Content);
    LinkFiles(real.Generated, copy.Generated);
    fs::create_directory(copy.Data);
    return copy;
}

// Puts an edited file in the place of its link, or adds one.
void Edit(const fs::path& root, const Case& c) {
    const fs::path file = root / c.File;
    // Reading goes through the link and so finds the real text, or the text left by an earlier
    // edit of the same file. A file that does not exist counts as empty, which lets a case add
    // one.
    std::string text = ReadFile(file).value_or("");
    // An empty Before is found at 0 and the whole length is replaced. Otherwise just the first
    // occurrence changes. If Before is no longer in the file, find gives npos and replace throws
    // std::out_of_range, so an outdated case stops the test instead of passing without its
    // mistake.
    text.replace(text.find(c.Before), c.Before.empty() ? text.size() : c.Before.size(), c.After);
    // Removes the link and not its target. Without this step, writing would follow the link and
    // change the real file.
    fs::remove(file);
    WriteFile(file, text);
}

TEST(BrokenContent, IsNamedByTheGameAndByTheCheck) {
    for (const Case& c : Cases) {
        SCOPED_TRACE(c.GameSays);
        // Each case gets a folder of its own, so that one mistake cannot hide another. It is
        // declared before the game and therefore outlives it.
        const TemporaryFolder folder;
        const Folders folders = LinkedCopy(folder.Path);
        Edit(folder.Path, c);

        testing::internal::CaptureStdout();
        // The check prints its findings to the standard output, so that is captured around the
        // call. An exit value of 1 means that it found a mistake.
        EXPECT_EQ(CheckContent(folders), 1);
        const std::string report = testing::internal::GetCapturedStdout();
        EXPECT_NE(report.find(c.CheckSays), report.npos) << report;

        // Atomic, so that a line logged on another thread can set it while this one runs frames.
        std::atomic<bool> wasNamed = false;
        // The watch begins before the game is built, so that errors logged during construction
        // count as well.
        const LogWatch watch([&](const LogLine& line) {
            if (line.Level >= LogLevel::Error && line.Text.find(c.GameSays) != line.Text.npos) wasNamed = true;
        });
        TestGame game(folders);
        EXPECT_TRUE(game.RunUntil([&] { return wasNamed.load(); }));
        // The game runs on for 60 frames after the message, because a crash might follow only when
        // something uses what failed to load.
        for (int frame = 0; frame < 60; ++frame) game.Runs.Frame();
    }
}

TEST(BrokenContent, TheCheckNamesFileAndLine) {
    // These cases share one copy and one run of the check, so their mistakes must not hide each
    // other. Several edit the same file, and a later one searches the text that the earlier ones
    // left. Numbers are chosen to cross a limit by a little: the boosters of a pack cost 270
    // singly, so raising its price from 240 to 280 makes the pack the dearer choice.
    const Case cases[] = {
        {"content/config/Trovara.json", R"("HardLevels": "hard")", R"("HardLevels": "NoSuchLevels")", "'NoSuchLevels'"},
        {"content/config/Trovara.json", R"("Start")", R"("Nothing")", "'Nothing'"},
        {"made/records/maps/snow.json", R"("LevelDesignVariants":)",
         R"("ItemExclusiveLevelDesigns":[{"ItemId":"NoSuchItem"}],"LevelDesignVariants":)", "item 'NoSuchItem'"},
        {"content/config/Trovara.json", R"("AllMasks")", R"("NoSuchList")", "'NoSuchList'"},
        {"content/config/TrovaraLanternBooster.json", R"(Delay": 10)", R"(Delay": 30)",
         "must be below LanternDuration"},
        {"content/progress-chests/ProgressChests.json", ": 30", ": 0", "ItemsToCollect must be at least 1"},
        {"content/inventories/Start.json", R"("RewardData": "Hourglass")", R"("RewardData": "Darts")",
         "the first darts come as a reward"},
        {"content/daily-gifts/Weeks.json", R"("Type": "Chest", )", "", "a sticker shows only one line"},
        {"content/daily-sets/DailySets.json", R"("ID": "fortune-cookie")", R"("ID": "cake")",
         "its ID is not its item's"},
        {"content/album-sets/Album.json", R"("WorldData": "park")", R"("WorldData": "snow")",
         "no map of the world 'snow' hides"},
        {"content/calendars/Calendar.json", ": 12", ": 4", "needs more Days than the one before"},
        {"content/boosters/Boosters.json", R"("ProductVariants": [)", R"("ProductVariants": ["NoSuchProduct", )",
         "'NoSuchProduct'"},
        {"content/products/Offers.json", R"("Currency")", R"("Fiat")", "'helper_bundle': it is sold for money"},
        {"content/products/Coins.json", R"("Id": "coins_1000")", R"("Id": "coins_300")", "also has the id 'coins_300'"},
        {"content/products/Coins.json", R"("Amount": 2500)", R"("Amount": 3000)", "is called '2,500 coins' in base"},
        {"content/products/BoosterPacks.json", ": 240", ": 280", "it costs 280, but its boosters cost only 270"},
        {"content/products/BoosterPacks.json", R"("Amount": 5)", R"("Amount": 6)", "'compass_15' gives less"},
        {"content/store/layouts/Layouts.json", R"("Offers", "Coins")", R"("Coins", "Coins")",
         "section 'Coins' has the Uuid 4 of another one"},
        {"content/config/HelperCurrencyOffers.json", ": 180", ": 200", "the boosters of the bundle cost only 180"},
        {"content/no-ads/permanent/NoAds.json", R"("ProductDisplayData": "NoAds",)", "", "has no ProductDisplayData"},
        {"content/no-ads/bundles/NoAds.json", "5.49", "7.49", "not cheaper than its original"},
        {"content/no-ads/bundles/NoAds.json", ": 500", ": 800", "pays less than its original"},
        {"content/no-ads/timed/NoAds.json", ": 7", ": 10", "is called '7 days without ads' in base"},
        {"content/config/Iap.json", R"("NoAds": "no_ads")", R"("NoAds": "no_ads_bundle")",
         "the settings sell 'no_ads_bundle', but the popups sell 'no_ads'"},
        {"content/config/Leaderboard.json", R"("IsEndlessLeague": true,)", "",
         "must be true for the last league alone"},
        {"content/config/SkelvarFest.json", "10,20,30", "1,2,3,4,5,6", "needs more entries than there are tiers"},
        {"content/config/TrovaraEvents.json", "TLE_Trains", "TLE_Planes", "unknown event 'TLE_Planes'"},
        {"content/config/TrovaraEvents.json", "2026-05-01", "2026-04-10", "'TLE_Easter' and 'TLE_Spring' overlap"},
        {"content/events/Events.json", R"("TLE_Fair": {)", R"("TLE_Empty": {}, "TLE_Fair": {)", "has no levels"},
        {"content/config/TrovaraJumble.json", "[200, 550, 1000]", "[]", "needs one to three ascending scores"},
        {"made/records/items/jumble.json", R"("Birds")", R"("Fowl")", "its tag has no text"},
        {"content/modes/Classic.json", R"("Id")", R"("TutorialPopupRes": "NoSuchPopup", "Id")", "'NoSuchPopup'"},
        {"content/config/PopupQueue.json", R"("DailyBonusPopup",)", "", "the popup 'DailyBonusPopup' belongs in Queue"},
        {"content/modes/Time.json", R"("Id")", R"("HasCustomLevelGenerator": true, "Id")",
         "needs a CustomLevelGenerator"},
        {"content/config/AssetReplacementMain.json", "{}",
         R"({"ReplacementResources": {"Trovara SettingsScreen": "NoAdsPopup"}})", "does not have the class"},
        {"made/records/maps/park.json", R"("Batches":)", R"("Batches":[],"Old":)", "needs at least one batch"},
        {"made/records/maps/harbour.json", R"("Collectables":)", R"("Masks":[{"Id":"NoSuchMask"}]},{"Collectables":)",
         "'NoSuchMask'"},
    };
    const TemporaryFolder folder;
    const Folders folders = LinkedCopy(folder.Path);
    for (const Case& c : cases) Edit(folder.Path, c);

    testing::internal::CaptureStdout();
    EXPECT_EQ(CheckContent(folders), 1);
    // The leading line break gives the backward search below something to find even when the
    // message is in the first line of the report.
    const std::string report = "\n" + testing::internal::GetCapturedStdout();
    for (const Case& c : cases) {
        const std::size_t at = report.find(c.CheckSays);
        // Stops the test at the first message that is missing, because the lines below need a
        // valid position.
        ASSERT_NE(at, report.npos) << c.CheckSays << report;
        const std::size_t start = report.rfind('\n', at);
        // What stands before the message on its own line, with the line break in front. It should
        // hold the file and the line number.
        const std::string place = report.substr(start, at - start);
        EXPECT_NE(place.find(std::string(c.File) + ":"), place.npos) << place;
        // A file name with a colon and a blank right behind it has no line number: "Coins.json:12:
        // " passes, and "Coins.json: " does not.
        EXPECT_EQ(place.find(".json: "), place.npos) << "no line: " << place;
    }
}

// The drawings are checked before the game is built, by a script.
std::string MistakesInDrawings(const Folders& folders) {
    // The script is looked for beside the content folder, so in a linked copy CopyTools must have
    // run first.
    const fs::path script = folders.Content.parent_path() / "tools/art/mistakes.js";
    // Errors are sent the same way as normal output, so that a mistake is found whichever of the
    // two the script writes to.
    const std::string command = "node " + script.string() + " 2>&1";
    std::FILE* const output = popen(command.c_str(), "r");
    std::string said;
    // Reads one character at a time until nothing more comes, which is when the script has closed
    // its output.
    for (char letter = 0; std::fread(&letter, 1, 1, output) == 1;) said += letter;
    // Waits for the script to end. Its exit status is not used, because the callers judge by the
    // text alone.
    pclose(output);
    return said;
}

// Copies the scripts instead of linking them. Node resolves a link to the real path of a module by
// default, so a linked script would import its neighbours from the real folder and miss the edits.
void CopyTools(const fs::path& root) {
    const fs::path real = FindFolders().Content.parent_path() / "tools/art";
    fs::create_directories(root / "tools/art");
    for (const fs::directory_entry& entry : fs::directory_iterator(real)) {
        const fs::path copy = root / "tools/art" / entry.path().filename();
        // The packages are not edited by these tests, so one link to the whole folder is enough
        // and spares a large copy.
        if (entry.path().filename() == "node_modules") {
            fs::create_directory_symlink(entry, copy);
        } else {
            fs::copy(entry, copy, fs::copy_options::recursive);
        }
    }
}

// Tells whether the output names a case with its file, its line and its message together. It works
// on the edited file, so the folder must still exist, and After must still stand in the file once
// the other edits are made.
bool IsNamed(const Case& c, const fs::path& root, std::string_view said) {
    const std::string text = ReadFile(root / c.File).value();
    const auto first = 1 + std::count(text.begin(), text.begin() + text.find(c.After), '\n');
    const auto last = first + std::ranges::count(c.After, '\n');
    for (auto line = first; line <= last; ++line) {
        if (said.find(fmt::format("{}:{}: {}", c.File, line, c.GameSays)) != said.npos) return true;
    }
    // A mistake that concerns a whole file, such as its name, has no line of its own. This form is
    // accepted only for cases that replace the whole file.
    return c.Before.empty() && said.find(fmt::format("{}: {}", c.File, c.GameSays)) != said.npos;
}

// Some mistakes hide others, so those that the check names are mended before it runs again.
void MendUntilNoneIsLeft(std::vector<Case> left, std::string (*check)(const Folders&)) {
    // Each round makes a fresh copy with just the mistakes that are still unnamed. If 3 go in and
    // 2 are named, the next round has the third alone. A round either shortens the list or ends
    // the loop, so it cannot run forever.
    while (!left.empty()) {
        const TemporaryFolder folder;
        const Folders folders = LinkedCopy(folder.Path);
        CopyTools(folder.Path);
        for (const Case& c : left) Edit(folder.Path, c);
        const std::string said = check(folders);
        // Must happen while the folder of this round exists, because IsNamed reads the edited
        // files in it.
        if (std::erase_if(left, [&](const Case& c) { return IsNamed(c, folder.Path, said); }) > 0) continue;
        // Nothing new was named, so another round would give the same output. Each remaining case
        // is reported as a failure of its own, with that output.
        for (const Case& c : left) ADD_FAILURE() << c.File << ": " << c.GameSays << " is not in\n" << said;
        return;
    }
}

TEST(BrokenContent, EveryMistakeOfAnAuthorIsNamedOnItsLine) {
    // Mistakes that a person editing the content or the drawings could make, with the whole
    // message expected for each. The paths fall into two groups, content and tools, which are
    // checked by different programs. A case whose file does not exist has an empty Before, so that
    // Edit adds the file.
    std::vector<Case> cases = {
        {"content/products/Boosters.json", "{",
         R"({"Odd": {"Id": "odd", "BuyMethod": "Currency", "CurrencyCost": -199},)",
         "Odd: CurrencyCost is -199, and must not be below 0"},
        {"content/events/Events.json", "{",
         R"({"Odd": {"Id": "Odd", "Levels": [{"Map": "event-fair-1"}], "Rewards": ["Bronze", "Silver", "Gold"]},)",
         "Odd: has no dates: none of the Schedules in config/TrovaraEvents.json names its Id"},
        {"content/events/Events.json", R"("Id": "TLE_Fair",)", R"("Id":  "TLE_Weekend",)",
         "TLE_Fair: its Id is that of 'TLE_Weekend'"},
        {"content/products/Coins.json", "{", R"({"Odd": {"Id": "odd"},)",
         "product 'Odd': it is sold for money, so it needs a Price"},
        {"content/products/Coins.json", "\"coins_1000\": {\n    \"Id\": \"coins_1000\"",
         "\"coins_1000\": {\n    \"Id\": \"\"", "product 'coins_1000': its Id is empty"},
        {"content/texts/base/events.txt", "Events.Play = Play", "Events.Play =", "'Events.Play' has no text"},
        {"content/events/Events.json", "Events.Fair.Name", "Events.Fiar.Name",
         "TLE_Fair: Name: there is no text 'Events.Fiar.Name' in content/texts"},
        {"content/album-sets/Album.json", "{", R"({"Odd": {"Id": "Odd"},)",
         "Odd: the album does not show it: it is not among the Quests of config/TrovaraCollections.json"},
        {"content/worlds/daily.json", R"("daily")", R"("daily2": {"Id": "dayly"}, "daily")",
         "daily2: has no text 'Trovara.Worlds.dayly.Name' in base"},
        {"content/config/TrovaraEvents.json", "2026-02-07", "2026-02-30",
         R"(Schedules[2].Start: "2026-02-30T00:00:00Z" is no date such as 2026-05-31T18:00:00Z)"},
        {"content/config/Iap.json", R"("NoAds")", R"("SuccessPopup": "None", "NoAds")",
         "'SuccessPopup' is there twice; only one of them counts"},
        {"content/config/Wanted.json", R"("IsEnabled": true,)", R"("IsEnabled": true)", "a ',' or '}' is missing"},
        {"content/texts/base/journey.txt", "${day}", "${dya}", "'Journey.PlayDay' shows ${dya}, unlike "},
        {"content/texts/base/home.txt", "Home.FinishFirst", "Home.FinishFirst = Twice\nHome.FinishFirst",
         "'Home.FinishFirst' is also in "},
        {"content/texts/German/coins.txt", "ü", "\xFC", "save this file as UTF-8; a letter here has another encoding"},
        {"content/config/Shops.json", "", "{}", "nothing reads this file; are its name and folder right?"},
        {"content/texts/German/maps.txt", "Objects.yarn", "Objects.yran",
         "there is no English text 'Trovara.Objects.yran.Name'"},

        {"tools/art/maps.js", "['fair',", "['fiar',", "park: there is no area 'fiar'; did you mean 'fair'?"},
        {"tools/art/maps.js", "octopus: 'Octopus',", "octopus: '',", "harbour: 'octopus' needs a name"},
        {"tools/art/maps.js", "saxophone:", "accordion: 'Accordion', saxophone:",
         "station: 'accordion' is hidden in none of its areas; add a row to the items of one, or take the kind away"},
        {"tools/art/maps.js", "base: 'sand',", "base: 'sand'",
         "is a comma or a bracket missing at the end? Unexpected identifier 'hiding' follows"},
        {"tools/art/dealt-maps.js", "set: 'balloons'", "set: 'baloons'",
         "there is no set 'baloons'; did you mean 'balloons'?"},
        {"tools/art/events.js", "'skateboard')", "'skatebord')",
         "there is no prop or illustration 'skatebord'; did you mean 'skateboard'?"},
        {"tools/art/events.js", "areas: ['quay', 'beach', 'cove']", "aras: ['quay', 'beach', 'cove']",
         "seaside: there is no field 'aras'; did you mean 'areas'?"},
        {"tools/art/collections.js", "[C.leaf,", "[C.leef,", "there is no colour 'leef'; did you mean 'leaf'?"},
        {"tools/art/areas/town.js", "  items: [", "  items: [['octopus', 300, 860],",
         "'octopus' needs a size, such as ['octopus', 300, 860, 30]"},
        {"tools/art/areas/cove.js", "  items: [", "  items: [['banana', 300, 860, 30]",
         "a comma is missing behind this row"},
        {"tools/art/areas/quay.js", "  items: [", "  items: [['octopus', 1300, 860, 30, {}],",
         "'octopus' lies outside of the area: x goes from 0 to 1080, and y from 0 to 1920"},
        {"tools/art/areas/beach.js", "  items: [", "  items: [['robot', 300, 860, 30, {}],",
         "'robot' is hidden here, but the kinds of 'harbour' in maps.js do not name it"},
        {"tools/art/deals/park-time.json", "[\n    [\"", "[\n    [\"x", "there is no kind 'x"},
        {"tools/art/illustrations/Odd Lamp.svg", "", "<svg/>", "call it odd-lamp.svg"},
    };
    // The first letter tells the groups apart, 'c' for content and 't' for tools. The partition
    // returns the second group, so its begin() is where the drawings start.
    const auto drawings = std::ranges::partition(cases, [](const Case& c) { return c.File[0] == 'c'; }).begin();
    // The exit value is ignored here. A mistake counts as found only if the printed text names it.
    MendUntilNoneIsLeft({cases.begin(), drawings}, [](const Folders& folders) {
        testing::internal::CaptureStdout();
        CheckContent(folders);
        return testing::internal::GetCapturedStdout();
    });
    MendUntilNoneIsLeft({drawings, cases.end()}, MistakesInDrawings);
}

// Runs a script on a game that is already built. The added "quit" makes Run return, and the exit
// value 0 is expected of a script that went through. The player is local, so it exists just for
// this run.
void Play(TestGame& game, const std::string& script, const fs::path& folder) {
    ScriptPlayer player(game.Runs, ParseScript(script + "\nquit", "script"), folder);
    AddAllCommands(player);
    EXPECT_EQ(game.Runs.Run(), 0);
}

TEST(BrokenContent, AFailedLoadIsSentToTheCrashReporter) {
    const TemporaryFolder folder;
    const Folders folders = LinkedCopy(folder.Path);
    // Puts "no-" in front of the first template reference in the file, so that one area asks for a
    // template that does not exist while the JSON stays valid.
    Edit(folder.Path, {"made/records/areas/park.json", R"("AreaTemplateRef":")", R"("AreaTemplateRef":"no-)", ""});
    TestGame game(folders);
    // The same failure is expected at three steps: loading the map's assets, creating the area's
    // view, and the exception that ends the load. The script waits for them in this order.
    Play(game, R"(wait-for-journal "crash reports: [MapLoading] : LoadMapAssets : Map Id : "
        wait-for-journal "crash reports: [MapLoading] : CreateAreaView : Cannot load area view: "
        wait-for-journal "crash reports: exception: [MapLoading] : ")",
         folder.Path);
}

TEST(BrokenContent, AMapIsPlayedWithoutCloudsThatCannotBeMade) {
    const TemporaryFolder folder;
    const Folders folders = LinkedCopy(folder.Path);
    // Removes the link alone. Together with the edit below, this covers both a file that is
    // missing and one that is there but has no component.
    fs::remove(folders.Content / "things/BorderCloudsTop.json");
    Edit(folder.Path, {"content/things/LockedAreaClouds.json", "", "{}", ""});
    std::string errors;
    // Gathers the text of errors and leaves out lines of a lower level. The string is declared
    // before the watch and so outlives it.
    const LogWatch watch([&](const LogLine& line) { errors += line.Level < LogLevel::Error ? "" : line.Text; });
    TestGame game(folders);
    // Clouds are decoration, so without them the map must still reach play. The loop below then
    // makes sure that both failures were logged and not passed over.
    EXPECT_TRUE(game.RunUntilPlaying());
    for (const char* thing : {"BorderCloudsTop", "LockedAreaClouds"}) {
        EXPECT_NE(errors.find(fmt::format("things/{}.json has no component", thing)), errors.npos) << errors;
    }
}

TEST(EditedContent, AReplacedSettingsScreenWorksAndShowsTheSectionsOfFeatures) {
    const TemporaryFolder folder;
    const Folders folders = LinkedCopy(folder.Path);
    std::string winter = ReadFile(folders.Content / "interface/settings.ui").value();
    // Gives the copied screen the name Winter and keeps the old name as its class, so that the
    // same code runs it.
    winter = ReplaceFirst(winter, R"("Trovara SettingsScreen")", R"(Winter Class="Trovara SettingsScreen")");
    // Keeps the text up to the first empty line and adds a template Section, which stands for what
    // a feature would contribute. Tapping its button hides that button.
    winter = winter.substr(0, winter.find("\n\n")) + "\n\nrow Section\n  button Extra \"Extra\" -> Hide Extra\n";
    WriteFile(folders.Content / "interface/winter.ui", winter);
    // Switches on the replacement set "winter", which maps the usual screen to Winter. The whole
    // config is replaced, so no other replacement is active.
    Edit(folder.Path, {"content/config/AssetReplacementMain.json", "", R"({"ActiveAssetReplacements": "winter",
        "AssetReplacementConfigs": {"winter": {"ReplacementResources": {"Trovara SettingsScreen": "Winter"}}}})",
                       ""});

    TestGame game(folders);
    // The sections are not there as soon as the game is built, so frames are run until they are.
    // The assertion stops the test before the next line would use them in vain.
    ASSERT_TRUE(game.RunUntil([] { return Maybe<SettingsSections>(); }));
    // Has to happen before the script opens the screen, so that the section is among its templates
    // by then.
    The<SettingsSections>().Templates.push_back("Section");
    Play(game, R"(wait 1
        go-on
        go-home
        open "Trovara SettingsScreen"
        wait-for Winter
        wait 1
        tap SetSound
        tap Extra
        key Escape
        wait 1)",
         folder.Path);
    // The one tap on SetSound has turned the sound off, which shows that the controls of the
    // replaced screen reach the audio service.
    EXPECT_TRUE(The<AudioService>().IsMuted());
}

TEST(EditedContent, OnlyASandboxMayDoWithoutRemoteValues) {
    const TemporaryFolder folder;
    const Folders folders = LinkedCopy(folder.Path);
    // The setting asks for a game without remote values, while the file written next supplies one
    // that can be told from the default.
    Edit(folder.Path, {"content/config/App.json", R"("UseRemoteConfig": true)", R"("UseRemoteConfig": false)", ""});
    WriteFile(folders.Data / "remote.json", R"({"ContentHost": "http://127.0.0.1:1"})");
    TestGame game(folders);
    ASSERT_TRUE(game.RunUntilPlaying());
    CurrentPlatformData& platform = The<FendralService>().CurrentPlatform;
    // Holds for either kind of build: a sandbox obeys the setting and leaves the host empty, and
    // any other build loads the value in spite of it.
    EXPECT_EQ(Config<AppConfig>().ContentHost.empty(), platform.IsSandbox());

    // The platform is held by reference, so this changes what the service itself reports. Loading
    // once more must then bring in the host, although the setting still says no.
    platform.IsDevelopmentBuild = false;
    Scope start("start");
    Loading loading("remote_config_async", start);
    LoadRemoteValues(loading);
    EXPECT_EQ(Config<AppConfig>().ContentHost, "http://127.0.0.1:1");
}

}  // namespace
