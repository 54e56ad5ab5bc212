/*
 * Checks what is offered after a map, using the worlds and maps of the TestWorlds fixture. The
 * tests write completion counts and settings and then ask, so the order of steps matters: later
 * expectations build on what was saved before them.
 */
#include "game/level/flow/after_map.h"

#include "game/model/progression/test_worlds.h"

class AfterMapTest : public TestWorlds {};

TEST_F(AfterMapTest, TheRoadGoesOnUntilAllItsWorldsAreCompletedAndThenInOtherModes) {
    // Saves the completion before asking, because the answer is worked out from the saved counts.
    const auto complete = [](const MapData& map) {
        saved::CompletedCount[map.Id].Set(1);
        return OpenedBy(map);
    };
    const AfterMap premium = complete(classic[2]);  // it was bought, and the road has not begun
    EXPECT_EQ(premium.World, &worlds[0]);
    EXPECT_EQ(premium.Next, &classic[0]);

    const AfterMap first = complete(classic[0]);
    EXPECT_EQ(first.World, &worlds[1]);
    EXPECT_EQ(first.Next, &classic[1]);
    EXPECT_TRUE(first.Modes.empty());

    const AfterMap last = complete(classic[1]);
    EXPECT_EQ(last.World, nullptr);
    EXPECT_EQ(last.Next, nullptr);
    EXPECT_EQ(last.Modes, std::vector<const MapData*>{&pairs});
    EXPECT_EQ(OpenedBy(classic[0]).Next, nullptr) << "the next world was completed before this one";
}

TEST_F(AfterMapTest, TheHuntIsOfferedOnceAndLeadsHome) {
    GameModeData hunt{.Id = "EliteHunt", .Type = GameMode::EliteHunt};
    MapData hidden;
    AddMap(hidden, worlds[0], hunt);
    // The world has a hunt map by now, but that alone does not lead to an offer.
    EXPECT_EQ(OpenedBy(classic[0]).Hunt, nullptr);

    unlocksConfig.EliteHuntEnabled = true;
    // One completed map is required, and the count saved on the next line meets that.
    unlocksConfig.EliteHuntUnlockMapsCount = 1;
    saved::CompletedCount[classic[0].Id].Set(1);
    EXPECT_EQ(OpenedBy(classic[0]).Hunt, &hidden);
    saved::CompletedCount[hidden.Id].Set(1);
    EXPECT_EQ(OpenedBy(classic[0]).Hunt, nullptr);

    const AfterMap after = OpenedBy(hidden);
    EXPECT_EQ(after.World, &worlds[0]);
    EXPECT_EQ(after.Next, nullptr);
}

TEST_F(AfterMapTest, OtherModesAreShownWhereTheySayThatTheyAreWorthIt) {
    EXPECT_TRUE(OtherModesToPlay(classic[1]).empty());
    modes[0].IsAdvertisedInMapCompletePopup = modes[1].IsAdvertisedInMapCompletePopup = true;
    // Both modes are advertised now, yet each call leaves out the mode of the map that it was
    // given.
    EXPECT_EQ(OtherModesToPlay(classic[1]), std::vector<const MapData*>{&pairs});
    EXPECT_EQ(OtherModesToPlay(pairs), std::vector<const MapData*>{&classic[1]});
}
