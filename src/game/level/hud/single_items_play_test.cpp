// Modes in which each item has a card of its own.
#include "game/level/hud/item_card.h"
#include "testing/map_test.h"

namespace {

using SingleItemsTest = MapTest;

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
        std::map<int, char> byPlace;
        for (const GameEntity entity : The<GameContext>().Group(All<SingleItemCard>().None<Destroyed>())) {
            const auto* card = ViewOf<CollectableGroupProgressView>(entity);
            if (card->ItemGroupId() == id) byPlace[card->Root().Index()] = card->IsComplete() ? 'x' : 'o';
        }
        std::string cards;
        for (const auto& [place, state] : byPlace) cards += state;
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
        Frames(180);
        EXPECT_EQ(cardsOf("old-key"), "ox") << "the complete card moves to the end";
        enter();
        EXPECT_EQ(std::ranges::count(cardsOf("old-key"), 'x'), 1) << "on the next visit";
        ResetProgress(*CurrentMap());
    }
}

}  // namespace
