/*
 * Puts one map after another in play by replacing its record, without a real load, and checks what
 * the questions about the main flow and the next world answer.
 */
#include "game/map/map_service.h"

#include "game/map/map_records.h"
#include "game/model/progression/test_worlds.h"

class MapServiceTest : public TestWorlds {};

TEST_F(MapServiceTest, OffersKnowWhereThePlayerStands) {
    EXPECT_FALSE(IsMainFlow());
    EXPECT_FALSE(HasNextWorld());

    const GameModeData jumble{.Id = "Jumble", .Type = GameMode::Jumble};
    MapData jumbled;
    AddMap(jumbled, worlds[0], jumble);
    struct Case {
        const MapData& Map;
        bool IsMainFlow, HasNextWorld;
    };
    const Case cases[] = {
        {classic[0], true, true},
        {classic[1], true, false},   // only a premium world is left
        {classic[2], false, false},  // is premium itself
        {jumbled, false, true},
    };
    for (const Case& c : cases) {
        contexts.Game.Replace(MapDataRecord{&c.Map});
        EXPECT_EQ(IsMainFlow(), c.IsMainFlow) << c.Map.Id;
        EXPECT_EQ(HasNextWorld(), c.HasNextWorld) << c.Map.Id;
    }
    // A saved completion of the first map opens the world after it, so the same map that had a
    // next world above has none now.
    saved::CompletedCount[classic[0].Id].Set(1);
    contexts.Game.Replace(MapDataRecord{&classic[0]});
    EXPECT_FALSE(HasNextWorld());
}
