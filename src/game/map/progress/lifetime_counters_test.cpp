/*
 * Checks that a save with two finds but no total gets 2 by counting, and that the next start still
 * reads 2 after the map's progress is reset, which a new count would not give.
 */
#include "game/map/progress/lifetime_counters.h"

#include "game/model/menus/page_rules.h"
#include "game/model/progression/test_worlds.h"

class LifetimeCountersTest : public TestWorlds {};

TEST_F(LifetimeCountersTest, ASaveWithoutTheTotalGetsItFromItsMaps) {
    Find(classic[0], 2, 0);
    data->Load();
    TotalCollectedItemsInAllMapsUserDataSystem().Initialise();
    EXPECT_FALSE(LockedUntilFinds(2));
    EXPECT_EQ(LockedUntilFinds(3)->Done, 2);
    // The next start reads what this one has saved.
    ResetProgress(classic[0]);
    TotalCollectedItemsInAllMapsUserDataSystem().Initialise();
    EXPECT_EQ(contexts.Game.Get<TotalCollectedItemsInAllMaps>().Value, 2);
}
