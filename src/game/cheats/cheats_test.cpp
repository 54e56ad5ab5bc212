/*
 * Plays a small map of five items and checks which of them the collecting cheats mark as found or
 * as tapped. Play rebuilds the map for each case, and Seen turns the state into one letter per
 * item, in the order of the group.
 */
#include "game/cheats/cheats.h"

#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/model/progression/test_worlds.h"

namespace {

class CheatsTest : public TestWorlds {
protected:
    // Five keys and lamps by turns, of which the first is found and the last lies in a locked area.
    void Play(const MapData& map) {
        // Leftovers of the previous case would otherwise show up in Seen and be collected too.
        for (const GameEntity old : contexts.Game.Group(All<Area>())) old.Destroy();
        for (const GameEntity old : contexts.Game.Group(CollectableItemsMatcher)) old.Destroy();
        contexts.Game.Replace(MapDataRecord{&map});
        contexts.Game.Create(Area{}, AreaInteractive{}, AreaId{"near"});
        contexts.Game.Create(Area{}, AreaInteractive{}, AreaId{"far"}, AreaLocked{});
        for (int i = 0; i < 5; ++i) {
            // The items are key, lamp, key, lamp in "near" and a key in "far".
            const GameEntity item =
                contexts.Game.Create(Collectable{}, ItemId{i % 2 ? "lamp" : "key"}, AreaId{i < 4 ? "near" : "far"});
            item.Set<Collected>(i == 0);
        }
    }
    // c: found, t: tapped
    std::string Seen() {
        std::string all;
        for (const GameEntity item : contexts.Game.Group(CollectableItemsMatcher)) {
            // Found is asked first, so a found item that is also tapped shows as c.
            all += item.Has<Collected>() ? 'c' : item.Has<CollectableClicked>() ? 't' : '-';
        }
        return all;
    }
};

}  // namespace

TEST_F(CheatsTest, ItemsAreFoundByTheRulesOfTheMode) {
    struct Case {
        const char* Name;
        const MapData& Map;
        int Amount;
        const char* Seen;
    };
    // In the pairs cases the first open item is the lamp at index 1, so both lamps are found and
    // the keys stay. An amount of 1 is raised to 2 there.
    const Case cases[] = {
        {"no amount is one", classic[0], 0, "ct---"},     {"two", classic[0], 2, "ctt--"},
        {"not in locked areas", classic[0], 50, "cttt-"}, {"pairs: one kind only", pairs, 10, "cc-c-"},
        {"pairs: both halves", pairs, 1, "cc-c-"},
    };
    modes[1].HasPairGameplay = true;
    for (const Case& c : cases) {
        Play(c.Map);
        CollectItems(c.Amount);
        EXPECT_EQ(Seen(), c.Seen) << c.Name;
    }
    Play(classic[0]);
    CollectAllItems();
    // The last item is tapped although its area is locked.
    EXPECT_EQ(Seen(), "ctttt");
}
