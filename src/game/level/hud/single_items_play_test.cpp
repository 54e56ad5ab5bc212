// Modes in which each item has a card of its own.
#include "base/core/log.h"
#include "game/level/hud/bottom_bar.h"
#include "game/level/hud/item_card.h"
#include "game/level/hud/items_list.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "testing/map_test.h"

namespace {

using SingleItemsTest = MapTest;

// Asks the HUD anew on each call, because the cards change places and a new visit may bring new
// ones. Call it only while a map with an ItemsListView in its bar is open.
std::vector<CollectableGroupProgressView*> Cards() {
    return MainHud()->BottomBarView()->Part<ItemsListView>()->Cards();
}

// Both ways of finding an item must complete exactly one of the two cards of its kind, and the
// order must survive a second visit to the map.
TEST_F(SingleItemsTest, AFindCompletesOneCardOfItsKind) {
    struct Case {
        const char* Name;
        void (*Find)(GameEntity item);
    };
    const Case cases[] = {
        {"by a tap", [](GameEntity item) { item.Set<CollectableClicked>(true); }},
        {"by a booster", [](GameEntity item) { item.Set<Collected>(true); }},
    };
    // For each card of this kind from left to right: 'x' if it is complete, else 'o'.
    const auto cardsOf = [](std::string_view id) {
        // Two cards of a kind with the right one complete give "ox"; cards of other kinds leave no
        // letter.
        std::string cards;
        for (const CollectableGroupProgressView* card : Cards()) {
            if (card->ItemGroupID() == id) cards += card->IsComplete() ? 'x' : 'o';
        }
        return cards;
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Name);
        const auto enter = [&] {
            Play([](GameModeData& mode) {
                mode.HasTutorial = false;
                mode.ForceSingleItemInsteadOfGroupsOnBottomProgressView = true;
            });
            Frames(120);
        };
        enter();
        ASSERT_EQ(cardsOf("old-key"), "oo");
        c.Find(GetUncollectedCollectablesByGroup("old-key", LockedAreas::Exclude).front());
        // Leaves time for the card to complete and move before the order is read.
        Frames(180);
        EXPECT_EQ(cardsOf("old-key"), "ox") << "the complete card moves to the end";
        enter();
        EXPECT_EQ(cardsOf("old-key"), "ox") << "on the next visit";
        EXPECT_TRUE(Cards().back()->IsComplete()) << "it lies behind the cards of all other kinds too";
        // Otherwise the next case would start with one "old-key" already found, and its first
        // check for "oo" would fail.
        ResetProgress(*CurrentMap());
    }
}

TEST_F(SingleItemsTest, AMapWithOnlyExclusiveDesignsCanBeCompleted) {
    Play();
    // The test has to swap the designs of a map that the game hands out as const.
    MapData& map = const_cast<MapData&>(*CurrentMap());
    const std::string design = R"({"Areas": [
        {"Id": "park", "Batches": [{"Collectables": [{"Id": "old-key"}, {"Id": "old-key", "Position": {"y": 2}}]}]},
        {"Id": "fair", "Batches": [{"Collectables": [{"Id": "old-key"}]}]},
        {"Id": "camp", "Batches": [{"Collectables": [{"Id": "old-key"}]}]}]})";
    map.ItemExclusiveLevelDesigns = {{.ItemId = "old-key", .LevelDesignVariants = {{.LevelContentJson = {design}}}}};
    // Moves the usual designs out, which leaves the map with the exclusive ones alone. `plain`
    // keeps them alive.
    const std::vector<LevelDesignInfo> plain =
        std::exchange(map.LevelDesignVariants, {});  // still in use until the load

    // From here to the end of the test, a log line of level Error or above fails it.
    const LogWatch watch{[](const LogLine& line) { EXPECT_LT(line.Level, LogLevel::Error) << line.Text; }};
    Play([](GameModeData& mode) {
        // Without unlock requirements the items of all three areas can be tapped from the start.
        mode.HasTutorial = mode.HasAreaUnlockRequirements = false;
        mode.UseExclusiveItemGroupPerLevel = true;
    });
    Frames(120);
    // One card for each item: two in "park", one in "fair" and one in "camp".
    ASSERT_EQ(Cards().size(), 4);
    for (const GameEntity item : GetUncollectedCollectables()) TapOn(item);
    EXPECT_TRUE(std::ranges::all_of(Cards(), &CollectableGroupProgressView::IsComplete));
    EXPECT_TRUE(Game().Has<MapComplete>());
}

}  // namespace
