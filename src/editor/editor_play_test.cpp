/*
 * Drives the level editor with scripted taps, drags and keys, and checks an edit where it shows
 * up: in the editor's state, in the design files and in the game that plays them. A fixture gives
 * each test its own temporary folders, and programs that run one after another in a test share
 * them, so what one saves the next one opens. An editor or game is therefore kept in its own scope
 * when another program has to follow it. Scripts carry most expectations themselves, while the C++
 * around them compares files, placements and positions. The last test needs no engine and feeds
 * mouse states straight to the click detectors.
 */
#include <gtest/gtest.h>

#include "app/assets/asset_files.h"
#include "base/files/files.h"
#include "base/math/random.h"
#include "base/records/json.h"
#include "base/text/text.h"
#include "editor/counts.h"
#include "editor/editor_app.h"
#include "editor/editor_config.h"
#include "editor/editor_input.h"
#include "editor/level_editor.h"
#include "editor/props.h"
#include "editor/visibility.h"
#include "engine/scene/camera.h"
#include "engine/scene/sprite_view.h"
#include "engine/script/script_player.h"
#include "engine/store/store.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/placement_records.h"
#include "game/model/items/item_data.h"
#include "game/model/worlds/design_files.h"
#include "game/model/worlds/world_data.h"
#include "program/content_tools.h"
#include "testing/test_game.h"
#include "ui/commands.h"

namespace fs = std::filesystem;

namespace {

// Runs the lines of a script on an engine that stays alive afterwards. A wrong expectation throws.
void Play(Engine& engine, const ScriptPlayer& player, std::string_view script) {
    for (const std::string_view line : Split(script, '\n')) {
        // Raw strings begin with a line break and may hold blank lines for grouping, and neither
        // is a command.
        if (Trimmed(line).empty()) continue;
        const std::function<bool()> step = player.Start(line);
        // The step is asked before a frame runs, so a command that is done at once takes no frame.
        // One that never ends gets 1800 frames and then fails with its own text, instead of
        // hanging the test.
        for (int frame = 0; !step(); ++frame) {
            if (frame == 1800) Fail("'{}' does not end", line);
            engine.Frame();
        }
    }
}

// An editor with its engine and script player, ready for commands. Calling it with a script plays
// the lines and returns when the last one is done.
struct TestEditor {
    explicit TestEditor(const Folders& folders, EngineOptions::OutputKind shows = EngineOptions::OutputKind::Nothing)
        : Runs({.Folders = folders, .Output = shows, .Scripted = true, .IsDesktopTool = true}) {
        // The members below are complete before this body runs, so the player and the editor
        // already exist when the commands are added.
        Runs.Source = {};
        AddInterfaceCommands(Player);
        AddEditorCommands(Player);
        // One frame passes before the first command, so scripts start on an editor that has
        // already run.
        Runs.Frame();
    }
    void operator()(std::string_view script) { Play(Runs, Player, script); }

    // The order of these three matters: the player and the app take the engine by reference, so it
    // is built first and destroyed last.
    Engine Runs;
    ScriptPlayer Player{Runs, {}, {}};
    LevelEditorAppController App{Runs, ListsForEditor()};
};

// The batch being edited in the first loaded area, which must exist. It is a reference into the
// editor, so copy what has to outlive the next edit.
const BatchContentData& Batch() { return *Editor().LoadedAreas().front()->Batch(); }

// GoogleTest builds a new fixture for each test, so no saved design or stored setting leaks from
// one test into another.
class EditorTest : public testing::Test {
protected:
    EditorTest() {
        // Designs go below the temporary root, so that a save in a test leaves the real designs
        // alone.
        folders.Designs = root.Path / "designs";
        fs::create_directory(folders.Designs);
    }

    // Puts a file in place as if it had been saved earlier or by another program.
    void WriteDesign(const std::string& map, std::string_view text) {
        WriteFile(folders.Designs / (map + ".json"), text);
    }
    // A missing file reads as empty text, so a comparison with "" also covers a file that was not
    // written.
    std::string DesignFile(const std::string& map) { return ReadFile(folders.Designs / (map + ".json")).value_or(""); }

    // Small maps in the park's first two areas, of kinds of modes that the game's content lacks.
    void AddSmallMaps() {
        // The content is copied before anything is added, because the shared folder serves the
        // other tests too. Call this before an editor is made, or it starts with the old folder.
        fs::copy(folders.Content, root.Path / "content", fs::copy_options::recursive);
        folders.Content = root.Path / "content";
        const auto add = [&](const char* folder, std::string_view text) {
            fs::create_directories(folders.Content / folder);
            WriteFile(folders.Content / folder / "small.json", text);
        };
        // One mode for each case: designs per exclusive item, a filter over two lists, a list of
        // only two items, and a list that offers nothing.
        add("modes", R"({"Exclusive": {"Id": "Exclusive", "Type": "Adventure", "UseExclusiveItemGroupPerLevel": true},
            "Filtered": {"Id": "Filtered", "Type": "Hard", "HasLevelEditorItemsFilter": true, "CustomItemsRef": "Both"},
            "Gems": {"Id": "Gems", "Type": "SpecialThief", "CustomItemsRef": "Gems"},
            "Bare": {"Id": "Bare", "Type": "SpecialThief", "CustomItemsRef": "None"}})");
        add("items",
            R"({"ruby": {"Id": "ruby", "Icon": "editor-generic", "Template": "Item_Generic", "IsSpecialItem": true},
            "opal": {"Id": "opal", "Icon": "editor-generic", "Template": "Item_Generic", "IsSpecialItem": true}})");
        // Both is made of two other lists, which gives the filter something to choose between.
        // None is empty on purpose.
        add("item-lists",
            R"({"Both": {"ItemLists": ["Toys", "Others"]}, "None": {}, "Gems": {"Items": ["ruby", "opal"]},
            "Toys": {"Items": ["park/teddy-bear"]}, "Others": {"Items": ["park/bell", "park/penguin"]}})");
        // The fields that the four maps share, put into each of them as argument {0}.
        const std::string common = R"("WorldData": "park", "Areas": ["park/park", "park/fair"], "ItemsRef": "park")";
        // Doubled braces come out of fmt as single ones. The design is passed as argument {1}, so
        // its own braces stay single. Only the filtered map gets a design: a teddy bear in the
        // first batch of the park, a mask in the second, and nothing in the fair.
        add("maps", fmt::format(R"({{"exclusive": {{"Id": "exclusive", "GameMode": "Exclusive", {0}}},
            "gems": {{"Id": "gems", "GameMode": "Gems", {0}}},
            "bare": {{"Id": "bare", "GameMode": "Bare", {0}}},
            "filtered": {{"Id": "filtered", "GameMode": "Filtered", {0}, "LevelDesignVariants": [{{"LevelContentJson": {1}}}]}}}})",
                                common, R"({"Areas": [{"Id": "park", "Batches": [
            {"Collectables": [{"Id": "teddy-bear", "Picture": "teddy-bear-item"}]},
            {"Masks": [{"Id": "Mask_Box", "Scale": {"x": 1, "y": 1}}]}]}, {"Id": "fair"}]})"));
    }

    // Must stay above folders, whose initializer reads its path.
    TemporaryFolder root;
    Folders folders = TestGame::FoldersFor(root.Path);
};

// Follows three items and a mask from the editor through the file into the game, and compares
// their places on both sides.
TEST_F(EditorTest, WhatIsSavedIsPlayed) {
    std::vector<Vec2> places;
    {
        TestEditor editor(folders, EngineOptions::OutputKind::Pictures);
        // Clearing, three items, a mask, two drags, angle, scale, layer and order make the 11 undo
        // steps. The mask interaction, the last drag and the attaching bring them to 14.
        // Selecting, changing tabs, saving and checking the visibility add none, and a check of
        // another map leaves the open map and its history in place.
        editor(R"(
            choose AreasDropdown "All zones"
            tap MenuButton
            tap ClearMapButton
            tap YesButton
            tap world 0 -22
            tap AddItemButton
            tap world 1 -19
            tap AddItemButton
            tap world 0 -26
            tap AddItemButton
            tap world 0.5 -25.4
            tap AddMaskButton
            drag mask park 0 0.5 -26
            drag marker park 0 -2.75 -25
            tap marker park 0
            tap VisualTab
            slide AngleSlider 30
            slide ScaleSlider 1.5
            choose SortingLayersDropdown Props
            slide SortingOrderSlider 3400000
            expect editor.undo 11
            tap marker park 2
            choose MaskInteractionDropdown "Visible out"
            drag marker park 1 3 -20.9
            tap marker park 1
            tap ParentTab
            tap AttachButton
            expect editor.unsaved true
            tap SaveButton
            expect editor.unsaved false
            expect editor.error ""
            check-visibility duel-10
            check-visibility park
            expect visibility.state READY
            expect editor.map park
            expect editor.undo 14)");
        // A copy, because the drag at the end of this block changes the batch.
        const std::vector<CollectableItemInfo> items = Batch().Collectables;
        ASSERT_EQ(items.size(), 3);
        // The slider shows 30 and the placement keeps -30: the two count angles in opposite
        // directions.
        EXPECT_EQ(items[0].Angle, -30);
        EXPECT_EQ(items[0].Scale, 1.5f);
        EXPECT_EQ(items[0].SortingOrder, 3400000);
        // AttachButton picked a prop by itself, so only the beginning of the path is fixed here.
        EXPECT_TRUE(items[1].Parent.starts_with("/Area park/Props/")) << items[1].Parent;
        // The report is there because the script has waited for READY. Its items are looked up by
        // their index in the batch.
        const auto& measured = The<VisibilitySanityChecker>().ReportOf(*Editor().CurrentMap())->Items;
        // The wide tolerance accepts shares from 0.05 to 0.95: the first and the last item must be
        // partly covered, neither gone nor fully in view.
        for (const int hidden : {0, 2}) EXPECT_NEAR(measured.at(hidden).Share, 0.5f, 0.45f) << hidden;
        EXPECT_GT(measured.at(1).Share, 0.97f);
        // The places are taken before the next drag, so they are the ones in the saved file.
        for (const auto* marker : Editor().LoadedAreas().front()->Markers(PlacementKind::Item)) {
            places.push_back(marker->WorldPosition());
        }
        // This drag is never saved. It only shows that an edit makes the report outdated.
        editor("drag marker park 0 0 -20\nexpect visibility.state OUTDATED");
    }

    // The editor's scope has ended, so the game starts alone on the same folders and reads the
    // designs anew.
    TestGame game(folders);
    ScriptPlayer player(game.Runs, {}, {});
    game.Runs.Source = {};
    AddAllCommands(player);
    Play(game.Runs, player, "load-map park\ngo-on\nexpect map.total 3\nexpect map.masks 1");
    const std::vector<GameEntity> items = Game().Group(CollectableItemsMatcher).Entities();
    // Reads the position afresh at each call, so that asking twice shows whether an item has
    // moved.
    const auto placeOf = [&](int index) { return items.at(index).Get<Position3>().Value.XY(); };
    EXPECT_EQ(placeOf(0), places[0]);
    EXPECT_EQ(placeOf(2), places[2]);
    const Vec2 carried = placeOf(1);
    // Item 1 hangs on a moving prop, so it may already be a little away from its place. The other
    // two have to match exactly.
    EXPECT_LT(Distance(carried, places[1]), 0.6f);
    Play(game.Runs, player, "wait 0.5");
    EXPECT_NE(placeOf(1), carried) << "it moves with the boat";
    // Tapping all three completes the map, so none of them is out of reach.
    Play(game.Runs, player, "tap item any\ngo-on\ntap item any\ngo-on\ntap item any\nexpect map.complete true");
}

// A design file appears only once something differs from the drawn design.
TEST_F(EditorTest, OnlyChangesAreWritten) {
    TestEditor editor(folders);
    editor("choose AreasDropdown \"Zone B\"\ntap SaveButton\nedit-map harbour\nchoose AreasDropdown \"Zone C\"");
    // Neither a save without edits nor leaving the map creates a file, not even an empty one.
    EXPECT_TRUE(fs::is_empty(folders.Designs));
    editor("expect editor.zones.0 town\ndrag marker town 0 0 0\ntap SaveButton");
    // The file holds the level as the same JSON text that the editor writes for its current state,
    // so a plain search is enough.
    EXPECT_NE(DesignFile("harbour").find(WriteJson(Editor().GetLevelContentData())), std::string::npos);
    editor("key Control+Z\nchoose VariationsDropdown New\nexpect editor.variants 2\nexpect editor.redo 0");
    // The undo took the first variant back to the drawn design, so it is written as an empty
    // object. The comma is there because the new variant follows on the next line.
    EXPECT_EQ(Split(DesignFile("harbour"), '\n').at(1), "{},");
}

// Each block is a new run of the program on the same data folder, so only what was stored can
// carry over.
TEST_F(EditorTest, TheLastMapZoneAndVariantOpenAgain) {
    {
        TestEditor editor(folders);
        editor("tap world 0 -22\ntap AddItemButton\nedit-map harbour\nchoose VariationsDropdown New");
        editor("choose AreasDropdown \"Zone C\"");
        EXPECT_NE(DesignFile("park"), "") << "choosing another map saves";
    }
    {
        TestEditor editor(folders);
        editor("expect editor.map harbour\nexpect editor.zones [\"town\"]\nexpect editor.variant 1");
    }
    // With the file gone, the stored variant 1 no longer exists. The editor has to fall back to
    // variant 0 of the same map.
    fs::remove(folders.Designs / "harbour.json");
    {
        TestEditor editor(folders);
        editor("expect editor.map harbour\nexpect editor.variant 0\nexpect editor.variants 1");
    }
    // The store is a temporary that is gone at the end of this line, before the editor opens. A
    // stored map that does not exist leads to the park, without an error.
    Store(folders.Data).SetText("LevelEditor_MapId", "atlantis");
    TestEditor editor(folders);
    editor("expect editor.map park\nexpect editor.error \"\"");
}

// Two editors and a game in turn: the first saves two variants, the second discards its edits, and
// the game must find what the first one left.
TEST_F(EditorTest, ACopiedVariantIsPlayed) {
    {
        TestEditor editor(folders);
        // Clearing, adding, scaling, duplicating, moving, copying and deleting make the 7 undo
        // steps. One item becomes two, then three, then two again, so variant 0 keeps 2 items. The
        // copied variant starts with these 2 and gets a third. Staying cancels the first quit, and
        // the second one saves.
        editor(R"(
            tap MenuButton
            tap ClearMapButton
            tap YesButton
            expect editor.markers []
            tap world 0 -22
            tap AddItemButton
            tap marker park 0
            tap VisualTab
            slide ScaleSlider 2
            key Control+D
            key Shift+Right
            expect editor.selected.x 1.2
            tap ItemTab
            tap CopyButton
            key Delete
            expect editor.undo 7
            tap MenuButton
            tap CopyVariantButton
            expect editor.variant 1
            tap world 3 -22
            tap AddItemButton
            quit
            tap StayButton
            quit
            tap SaveAndQuitButton)");
        EXPECT_EQ(editor.Runs.Run(), 0);
    }
    {
        TestEditor editor(folders);
        // These edits are thrown away on quitting. If they reached the file, the totals of 2 and 3
        // below would not hold.
        editor("key Delete\ntap world 0 -24\ntap AddItemButton\nquit\ntap DiscardButton");
        EXPECT_EQ(editor.Runs.Run(), 0);
    }
    TestGame game(folders);
    ScriptPlayer player(game.Runs, {}, {});
    game.Runs.Source = {};
    AddAllCommands(player);
    // The cheat counts variants from 1, so its variant 2 is the editor's index 1. The map is
    // loaded again to play it.
    Play(game.Runs, player, "load-map park\nexpect map.areas.0.total 2\ncheat \"Map variants\" \"Play variant 2\"");
    Play(game.Runs, player, "wait 2\nload-map park\nexpect map.areas.0.total 3");
}

// The first item is replaced by an octopus, which the game must then load, show and count as found
// when it is tapped.
TEST_F(EditorTest, AMapCanHideTheThingsOfOtherWorlds) {
    {
        TestEditor editor(folders);
        editor("tap marker park 0\ntap octopus\ntap SaveButton\nquit");
        EXPECT_EQ(editor.Runs.Run(), 0);
    }
    TestGame game(folders);
    ScriptPlayer player(game.Runs, {}, {});
    game.Runs.Source = {};
    AddAllCommands(player);
    Play(game.Runs, player, "go-on\nwait 1\ntap item octopus\nwait 2\nexpect map.found 1");
}

// Covers two ways for a save to fail: a file that cannot be read, and a place that cannot be
// written. The edit must survive in both.
TEST_F(EditorTest, FailedSavesKeepTheEditsAndTheFile) {
    // Areas is a number instead of a list, and it stands on the second line of the file, hence the
    // park.json:2 expected below.
    const std::string broken = "{\"park\": {\"LevelDesignVariants\": [\n{\"LevelContentJson\": {\"Areas\": 3}}]}}";
    WriteDesign("park", broken);
    // A folder with this name is in the way when harbour is saved, so the save fails although
    // harbour has no broken file.
    fs::create_directories(folders.Designs / "harbour.json.new");
    for (const char* map : {"park", "harbour"}) {
        TestEditor editor(folders);
        // The broken park file is reported at the start in both rounds, before a map is chosen.
        EXPECT_NE(Editor().LastError().find("park.json:2"), std::string::npos) << Editor().LastError();
        editor(fmt::format("edit-map {}", map));
        const int drawn = GetMapItemsCount(Editor());
        Editor().AddRandomItem({});
        // Saving, changing the zone, adding a variant and leaving the map each need a save that
        // works. As it fails, the editor has to stay on the same map and variant, with the edit
        // still unsaved.
        editor(
            "tap SaveButton\ntap ErrorPanel\nchoose AreasDropdown \"Zone B\"\nchoose VariationsDropdown New\nedit-map "
            "station");
        editor(fmt::format("expect editor.map {}", map));
        // The count before the edit plus one shows that the added item is still there.
        editor(fmt::format("expect editor.variant 0\nexpect editor.unsaved true\nexpect editor.items {}", drawn + 1));
        EXPECT_TRUE(Editor().LastError().starts_with("Save error")) << map;
    }
    // Byte for byte the old text: what the editor could not read it must not replace.
    EXPECT_EQ(DesignFile("park"), broken);
}

constexpr std::string_view WithUnknowns = R"({"park": {"LevelDesignVariants": [
{"LevelContentJson": {"Areas":[{"Id":"park","Batches":[{"Collectables":[{"Id":"griffin"},{"Id":"bell","Parent":"/Area park/Props/gone"}],"GenericCollectables":[{"Id":"ghost"}],"Masks":[{"Id":"Mask_Star"}]}]}]}},
{"LevelContentJson": {"Areas":[]}}
], "ItemExclusiveLevelDesigns": [{"ItemId": "dragon", "LevelDesignVariants": [
{"LevelContentJson": {"Areas":[]}}]}]}})";

// A save rewrites the file, yet it must carry along whatever the editor cannot show.
TEST_F(EditorTest, UnknownPlacementsStayInTheFile) {
    WriteDesign("park", WithUnknowns);
    TestEditor editor(folders);
    // The griffin gets no marker but keeps index 0, so the bell is found under 1. Closing the gap
    // would make an edit hit the wrong placement.
    editor("expect editor.markers.0.index 1\ndrag marker park 1 2 -20\ntap SaveButton");
    EXPECT_EQ(Editor().AllMarkers().size(), 1);
    // Shows that the save did write, without which the checks below would prove nothing.
    EXPECT_NE(DesignFile("park"), WithUnknowns);
    for (const char* kept : {"griffin", "Props/gone", "ghost", "Mask_Star", "dragon"}) {
        EXPECT_NE(DesignFile("park").find(kept), std::string::npos) << kept;
    }
}

// Three faulty files are checked in one pass, and each problem has to be reported with its file
// and line.
TEST_F(EditorTest, TheContentCheckNamesFileAndLine) {
    WriteDesign("park", WithUnknowns);
    // The file is valid JSON, but no map has its name.
    WriteDesign("atlantis", "{}");
    // An area of a design without a batch, on the second line so that the line number is tested
    // too.
    WriteDesign("snow", R"({"snow": {"LevelDesignVariants": [
{"LevelContentJson": {"Areas":[{"Id":"icymill","Batches":[]}]}}]}})");
    // CheckContent prints its findings, so the output is captured around the call. The result 1
    // stands for problems found.
    testing::internal::CaptureStdout();
    EXPECT_EQ(CheckContent(folders), 1);
    const std::string said = testing::internal::GetCapturedStdout();
    for (const char* line :
         {"atlantis.json:1: there is no map", "park.json:2: park: design 0, area 'park': item 'griffin'",
          "park.json:2: park: the parent", "park.json:2: park: area 'park': a generic place",
          "park.json:2: park: area 'park': mask 'Mask_Star'", "park.json:3: park: a design has no items",
          "park.json:5: park: exclusive design 'dragon'", "park.json:2: the drawing also hides these in 'fair'",
          "snow.json:2: snow: area 'icymill' of a design needs at least one batch"}) {
        EXPECT_NE(said.find(line), std::string::npos) << line << " is not in\n" << said;
    }
}

// Works on the design files directly, without an engine or an editor.
TEST_F(EditorTest, ClearingTheVariantsKeepsTheExclusiveDesigns) {
    WriteDesign("park", WithUnknowns);
    AssetFiles assets;
    Problems problems;
    // The lists have to be registered before Read, which fills them from the content and the
    // generated records.
    ListsForEditor().AddAssets(assets);
    assets.Read({folders.Content, folders.Generated / "records"}, problems);
    DesignFiles designs(assets, folders.Designs, problems);
    const MapData& park = *FindMapById("park");
    const auto totals = [&park] {
        std::vector<int> all;
        for (const LevelDesignMetadata& metadata : RegenerateMetadata(park)) all.push_back(metadata.TotalItems);
        return all;
    };
    // One entry for each design: the two variants first, then the dragon's exclusive design.
    EXPECT_EQ(totals(), (std::vector{2, 0, 0}));
    designs.ClearLevelVariants(park);
    // Only the exclusive design is left, so the list shrinks to one entry instead of holding zeros
    // for the variants.
    EXPECT_EQ(totals(), std::vector{0});
    EXPECT_EQ(DesignFile("park").find("griffin"), std::string::npos);
    EXPECT_NE(DesignFile("park").find("dragon"), std::string::npos);
}

// A variant whose design has no areas would give a map without items, so the game has to take the
// drawn design in its place.
TEST_F(EditorTest, TheGamePlaysTheDrawnDesignForAVariantWithoutItems) {
    WriteDesign("park", R"({"park": {"LevelDesignVariants": [{"LevelContentJson": {"Areas": []}}]}})");
    bool wasReplaced = false;
    // The watch is set before the game is made, so that a message during its start is not missed.
    // Only the name of the log line is compared, not its text.
    const LogWatch watch([&](const LogLine& line) {
        if (line.Name == "DesignFiles") wasReplaced = true;
    });
    TestGame game(folders);
    EXPECT_TRUE(game.RunUntil([] { return ItemsCount() > 0; }));
    EXPECT_TRUE(wasReplaced);
}

// A thousand random edits are undone to the first state and redone to the last. The seed is fixed,
// so a failure can be repeated.
TEST_F(EditorTest, RandomEditsAreUndoneAndRedone) {
    TestEditor editor(folders);
    // A multiset of area and JSON text: undoing may bring placements back in another order, which
    // is fine, but a lost or doubled one must show.
    const auto placements = [] {
        std::multiset<std::string> all;
        for (const AreaContentData& area : Editor().GetLevelContentData().Areas) {
            const auto add = [&](const auto& list) {
                for (const auto& placement : list) all.insert(area.Id + WriteJson(placement));
            };
            add(area.Batches[0].Collectables);
            add(area.Batches[0].GenericCollectables);
            add(area.Batches[0].Masks);
        }
        return all;
    };
    const auto first = placements();
    RandomService random(1);
    const std::vector<const ItemData*> items = Editor().GetAllItems();
    for (int edit = 0; edit < 1000; ++edit) {
        const Vec2 at = random.Point(Vec2{-5, -28}, Vec2{5, -10});
        // Fetched again for each edit, because the one before may have added, removed or replaced
        // markers.
        const std::vector<BaseLevelEditorLDElement*> markers = Editor().AllMarkers();
        BaseLevelEditorLDElement* marker = random.Element(markers);
        // Null when the marker is not an item. The moves below use that to tell items from masks.
        auto* item = dynamic_cast<LevelEditorItemSpawner*>(marker);
        // With fewer than five markers the move is 0, which adds one, so the list does not run
        // empty. Move 1 removes, 2 replaces an item or duplicates something else, 3 sets a parent
        // and higher ones change the position.
        const int move = markers.size() < 5 ? 0 : random.Int(6);
        if (move == 0) random.Bool(0.7f) ? Editor().AddRandomItem(at) : Editor().AddMask(at);
        if (move == 1) item ? Editor().RemoveItem(*item) : Editor().RemoveMask(static_cast<LevelEditorMask&>(*marker));
        if (move == 2 && marker->Kind() == PlacementKind::Item) Editor().ReplaceItem(*item, *random.Element(items));
        if (move == 2 && marker->Kind() != PlacementKind::Item) marker->Duplicate();
        // SetParent and SetPosition are called directly, so the undo step has to be recorded
        // first, while the marker still has its old state.
        if (move >= 3) marker->RecordUndo();
        // The remainder walks through the first 200 props, so many different parents take part.
        if (move == 3) marker->SetParent(Editor().LoadedAreas().front()->Root().Find("Props")->Children()[edit % 200]);
        if (move >= 4) marker->SetPosition(at);
        // Happens after edits 299, 599 and 899. The mask is added at once because the next round
        // picks a random marker and needs at least one.
        if (edit % 300 == 299) {
            Editor().ClearMapContent();
            Editor().AddMask(at);
        }
        // Most edits follow each other without a frame, and now and then one runs, so both
        // situations are covered.
        if (edit % 50 == 0) editor.Runs.Frame();
        // The steps of a zone or a map that is left stay valid.
        if (edit % 100 == 50) Editor().SelectArea(random.Int(4) - 1);
        // Leaves the map and comes back in the middle of the run. The steps from before must still
        // work afterwards.
        if (edit == 700) editor("edit-map harbour\nedit-map park");
    }
    const auto last = placements();
    // Stops here if the edits had no effect, since comparing equal states would prove nothing.
    ASSERT_NE(last, first);
    while (Editor().History.UndoSteps() > 0) Editor().History.Undo();
    EXPECT_EQ(placements(), first);
    while (Editor().History.RedoSteps() > 0) Editor().History.Redo();
    EXPECT_EQ(placements(), last);
}

// Undo has to lead back through a change of zone and a new variant as well as through plain edits.
TEST_F(EditorTest, ATrialIsTakenBack) {
    TestEditor editor(folders);
    const LevelContentData drawn = Editor().GetLevelContentData();
    // Choosing a zone is not a step, so only the drag counts. Undoing it brings back the zone
    // where it happened. The level is unsaved afterwards because changing the zone had saved the
    // drag.
    editor(R"(
        drag marker park 0 1 -20
        choose AreasDropdown "Zone B"
        expect editor.undo 1
        tap Undo
        expect editor.zones ["park"]
        expect editor.unsaved true)");
    EXPECT_EQ(Editor().GetLevelContentData(), drawn);
    // The new variant is a step of its own. Undoing it returns to variant 0 with the drag's step
    // still before it, and that state is the saved one. The last undo takes back the drag.
    editor(R"(
        tap Redo
        choose VariationsDropdown New
        expect editor.variants 2
        expect editor.items 0
        choose AreasDropdown "Zone B"
        tap Undo
        expect editor.variants 1
        expect editor.variant 0
        expect editor.undo 1
        expect editor.unsaved false
        tap Undo)");
    EXPECT_EQ(Editor().GetLevelContentData(), drawn) << "the steps before the new variant are still there";

    // Only the last variant can go, because players' saves name it by its index. Edits are not removed with it.
    editor(R"(
        choose VariationsDropdown New
        tap MenuButton
        tap CopyVariantButton
        choose VariationsDropdown "Variant 2"
        expect editor.undo 0
        choose VariationsDropdown "Variant 3"
        expect editor.undo 1
        tap world 0 -20
        tap AddItemButton
        tap Undo
        expect editor.undo 0
        expect editor.redo 1
        expect editor.variants 3)");
}

// The editor must notice that the file is no longer the one it wrote, and must not save over it.
TEST_F(EditorTest, AFileThatAnotherProgramChangesIsNotOverwritten) {
    TestEditor editor(folders);
    editor("drag marker park 0 1 -20\ntap SaveButton");
    // One more line break is enough to count as a change, although the design in it is the same.
    const std::string first = DesignFile("park"), theirs = first + "\n";
    WriteDesign("park", theirs);
    // Each of these ways to save has to refuse, including saving on quitting, so the program stays
    // open on the park with its single variant.
    editor(R"(
        drag marker park 1 2 -20
        tap SaveButton
        choose AreasDropdown "Zone B"
        choose VariationsDropdown New
        edit-map harbour
        quit
        tap SaveAndQuitButton
        expect editor.map park
        expect editor.variants 1
        expect editor.unsaved true)");
    EXPECT_EQ(DesignFile("park"), theirs);
    EXPECT_NE(Editor().LastError().find("another program has changed"), std::string::npos) << Editor().LastError();
    const LevelContentData mine = Editor().GetLevelContentData();
    // Without a file there is nothing left to overwrite, so the same save now goes through.
    fs::remove(folders.Designs / "park.json");
    editor("tap SaveButton\nexpect editor.unsaved false");
    EXPECT_NE(DesignFile("park").find(WriteJson(mine)), std::string::npos);

    WriteDesign("park", first);
    // Choosing the open map again reads the changed file. The history is emptied, because its
    // steps belong to a level that is no longer there.
    editor("edit-map park\nexpect editor.undo 0");
    EXPECT_NE(Editor().GetLevelContentData(), mine);
    EXPECT_NE(first.find(WriteJson(Editor().GetLevelContentData())), std::string::npos);
    fs::remove(folders.Designs / "park.json");
    editor("edit-map park\ndrag marker park 0 1 -20\ntap SaveButton");
    // The same drag on the drawn design gives the same bytes as the first save, so the text
    // depends only on the content.
    EXPECT_EQ(DesignFile("park"), first) << "without the file the drawn design is edited";
}

// Taps, drags and undo at random places look for states that no written script reaches.
TEST_F(EditorTest, RandomInputLogsNoError) {
    TestEditor editor(folders);
    std::string errors;
    // Collects the text of the errors instead of counting them, so a failure prints what was
    // logged.
    const LogWatch watch([&](const LogLine& line) { errors += line.Level < LogLevel::Error ? "" : line.Line; });
    RandomService random(2);
    for (int move = 0; move < 250; ++move) {
        // Looked up anew for each move, since the one before may have opened a panel or removed
        // markers.
        const std::vector<Widget> widgets = The<Interface>().FindAllToTap();
        const std::vector<BaseLevelEditorLDElement*> markers = Editor().AllMarkers();
        const int kind = random.Int(8);
        Vec2 at = random.Point(Vec2{}, Engine::ScriptedToolScreen);
        // Kinds below 3 aim at a widget and kinds above 4 at a marker if there is one. The rest
        // keep the random point, which may hit anything or nothing.
        if (kind < 3) at = widgets.front().Owner()->OwnCanvas().ToScreen(random.Element(widgets).Centre());
        if (kind > 4 && !markers.empty()) at = MapCamera().ToScreen(random.Element(markers)->WorldPosition());
        // Scripts count pixels from the top and the screen from the bottom, so Y is turned over:
        // with a height of 1000, a point at 300 is written as 700.
        const std::string point = fmt::format("{:.0f} {:.0f}", at.X, Engine::ScriptedToolScreen.Y - at.Y);
        editor(random.Bool(0.8f) ? "tap " + point : fmt::format("drag {} {} 500 0.05", point, random.Int(1920)));
        if (random.Bool(0.15f)) editor(random.Bool(0.7f) ? "key Control+Z" : "key Control+Shift+Z");
    }
    EXPECT_EQ(errors, "");
}

// With a group filter on, an item that stops belonging to the group has to vanish and lose the
// selection.
TEST_F(EditorTest, TheGroupFilterHidesAnItemThatIsReplaced) {
    TestEditor editor(folders);
    // Masks are left out, because the filter is about items.
    const auto shown = [] {
        return std::ranges::count_if(Editor().AllMarkers(), [](const BaseLevelEditorLDElement* marker) {
            return marker->Kind() != PlacementKind::Mask && marker->Owner().IsOn();
        });
    };
    // One auto serves both variables because both counts are of type ptrdiff_t. They are taken
    // before the filter is on.
    const auto all = shown(), bears = std::ssize(Editor().GetSpawnersByItemId("teddy-bear"));
    editor("tap teddy-bear\ntap NextGroupItemButton");
    EXPECT_EQ(shown(), bears);
    // The first marker is one of the bears. As a bell it no longer passes the filter, so one fewer
    // is shown.
    editor("tap marker park 0\ntap bell\nexpect editor.selected null");
    EXPECT_EQ(shown(), bears - 1);
    // Choosing the bear again takes the filter off, and the former bear is shown with the rest.
    editor("tap teddy-bear");
    EXPECT_EQ(shown(), all);
}

// StandButton must find an order that puts the item behind the props in front of it and before
// those at its back.
TEST_F(EditorTest, AnItemStandsBetweenTheProps) {
    TestEditor editor(folders);
    Editor().ClearMapContent();
    Editor().AddItem(*FindItemDataById("robot"), {0.35f, -19.3f});  // between the fountain and a willow
    editor("tap marker park 0\ntap VisualTab\ntap StandButton");
    const LevelEditorItemSpawner& item = *Editor().SelectedItem();
    const Rect bounds = item.Collectable().GetRenderersBounds();
    std::set<bool> hidden;
    for (const SpriteView* prop : PropsTouching(Editor(), bounds)) {
        // What stands lower on the screen is nearer, so a prop whose Y is below the item's lower
        // edge has to be drawn over it, with a higher order.
        const bool standsBefore = prop->Owner().WorldPosition().Y < bounds.Min.Y;
        EXPECT_EQ(prop->Shown().Order > item.Placement().SortingOrder, standsBefore) << prop->Owner().Name();
        // Gathers both answers. If the place had props on one side only, the size would be 1 and
        // the loop would have tested half of the rule.
        hidden.insert(standsBefore);
    }
    EXPECT_EQ(hidden.size(), 2) << "the place should have props before and behind the item";
    EXPECT_EQ(item.Placement().SortingLayer, SortingLayer::Props);
    // Clearing, adding and standing: the layer and the order change in a single step.
    editor("expect editor.undo 3");
}

// On a map of pairs, one edit has to change both items that share an id.
TEST_F(EditorTest, PairsAreEditedTogether) {
    TestEditor editor(folders);
    editor("edit-map park-pairs\nexpect editor.zones.1 fair");
    const LevelContentData drawn = Editor().GetLevelContentData();
    const std::string id = Batch().Collectables[0].Id;
    // The pair goes with one tap and one undo step, which is why the count falls by 2.
    editor("tap marker park 0\ntap RemoveButton\nexpect editor.undo 1\nexpect editor.selected null");
    EXPECT_EQ(GetMapItemsCount(Editor()), ItemsCount(drawn) - 2);
    // Marker 0 is now an item of another pair. Giving it the removed id has to turn its partner
    // too, so the id is back twice.
    editor("tap marker park 0\ntap " + id);
    EXPECT_EQ(Editor().GetSpawnersByItemId(id).size(), 2);
    editor("tap Undo");
    EXPECT_EQ(Editor().GetSpawnersByItemId(id).size(), 0);
    // The id is missing from the map at this point, and the random choice has to bring it back,
    // again as a pair.
    Editor().AddRandomItem({});
    EXPECT_EQ(Editor().GetSpawnersByItemId(id).size(), 2);
    editor("expect editor.undo 3");
}

// Uses the four small maps for rules that depend on the mode: designs per item, a limited choice
// of items, no choice at all, and filters with batches.
TEST_F(EditorTest, ExclusiveItemsFiltersAndBatches) {
    AddSmallMaps();
    TestEditor editor(folders);
    // Changing the exclusive item opens that item's own designs, so the bell starts with one empty
    // variant and the teddy bear's marker returns later. Changing the batch empties the history,
    // and the failed add is no step, so the mask's new shape and its width make 2. The item
    // counted after the failed add is the penguin in the first batch.
    editor(R"(
        edit-map exclusive
        tap AddButton
        choose VariationsDropdown New
        tap Undo
        expect editor.variants 1
        expect editor.items 1
        choose VariationsDropdown New
        expect editor.variants 2
        tap ExclusiveItemChangeButton
        tap bell
        expect editor.variants 1
        expect editor.variant 0
        expect editor.items 0
        tap AddButton
        expect editor.markers.0.id bell
        tap ExclusiveItemChangeButton
        tap teddy-bear
        expect editor.markers.0.id teddy-bear

        edit-map gems
        tap AddButton
        tap marker park 0
        tap opal
        expect editor.selected.id opal
        expect editor.items 1
        tap RemoveButton

        edit-map bare
        tap AddButton
        tap world 0 -20
        tap AddItemButton
        expect editor.items 0
        expect editor.error "No item can be added: the mode offers none"

        edit-map filtered
        choose AreasDropdown "All zones"
        tap marker park 0
        choose ItemsFilterDropdown Others
        tap penguin
        expect editor.selected.id penguin
        tap NextBatchButton
        expect editor.undo 0
        expect editor.markers.0.id Mask_Box
        tap world 0 0
        tap AddItemButton
        expect editor.items 1
        tap mask park 0
        tap Mask_HalfCircle
        slide ScaleXSlider 4
        expect editor.undo 2
        expect editor.error "No item can be added: the mode offers none")");
    // The second batch is still the open one. ScaleXSlider changes the width only, so the height
    // stays 1.
    EXPECT_EQ(Batch().Masks, (std::vector<LevelMaskInfo>{{.Id = "Mask_HalfCircle", .Scale = {4, 1}}}));
    EXPECT_EQ(WriteJson(Editor().GetLevelContentData()).find("teddy-bear"), std::string::npos)
        << "the penguin must not look like the item that it replaced";
    // The bell's design is stored under its item id, apart from the ordinary variants.
    EXPECT_NE(DesignFile("exclusive").find(R"({"ItemId": "bell", "LevelDesignVariants")"), std::string::npos);
}

// Checks the detectors at their limits with made-up mouse states, one for the press and one for
// the release.
TEST(EditorClicks, AreShortAndStill) {
    // How long the button is held and how far the pointer goes, followed by the answers expected
    // of the two detectors.
    struct Case {
        double Seconds;
        float Pixels;
        bool IsOverUi, IsClick, EndsDrag;
    };
    // The limits themselves are out: 0.2 seconds is no click, and neither are 2 pixels, which end
    // a drag instead. One pixel is enough for a drag, but the last case starts over the interface,
    // so it is neither.
    for (const Case c : {Case{0.1, 0, false, true, false}, Case{0.2, 0, false, false, false},
                         Case{0.1, 2, false, false, true}, Case{0.1, 1, true, false, false}}) {
        const MouseState down{.Left = {.WentDown = true}, .IsOverUi = c.IsOverUi};
        // IsOverUi stays false on release, so the last case shows that the place of the press
        // decides.
        const MouseState up{.Left = {.WentUp = true}, .Position = {c.Pixels, 0}, .Time = c.Seconds};
        ClickEvent click;
        MouseReleasedEvent released;
        // Both detectors have to see the press. The second one is asked because the first answers
        // false.
        EXPECT_FALSE(click.Poll(down) || released.Poll(down));
        EXPECT_EQ(click.Poll(up), c.IsClick) << c.Seconds << " " << c.Pixels;
        EXPECT_EQ(released.Poll(up), c.EndsDrag) << c.Seconds << " " << c.Pixels;
    }
    DoubleClickEvent twice;
    std::vector<bool> raised;
    // The first release has none shortly before it. The second comes 0.1 seconds later, within the
    // window of 0.3. It uses up the pair, so the third starts a new one instead of raising the
    // event again.
    for (const double time : {1.0, 1.1, 1.2}) raised.push_back(twice.Poll({.Left = {.WentUp = true}, .Time = time}));
    EXPECT_EQ(raised, (std::vector{false, true, false}));
}

}  // namespace
