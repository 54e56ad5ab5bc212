/*
 * Checks how SetupLevelTrackingInfo numbers and names a level and how LevelLocation joins those
 * names, using three maps of the test worlds.
 */
#include "game/level/tracking/level_tracking.h"

#include "game/map/map_records.h"
#include "game/model/progression/test_worlds.h"

namespace {

class LevelTrackingTest : public TestWorlds {
protected:
    Contexts contexts;
};

TEST_F(LevelTrackingTest, LevelsAreNamedByTheirPlaceOnTheProgression) {
    // The space is treated in two ways: the map name becomes old_town, the location oldtown.
    worlds[1].Name = "Old Town";
    worlds[1].TrackingId = 7;
    // Two completions make the next play the third, hence 2_3 for the pairs map, while the maps
    // without completions get 1_1.
    saved::CompletedCount[pairs.Id].Set(2);
    struct Case {
        const MapData& map;
        const char *named, *location;
    };
    const Case cases[] = {
        {classic[0], "1 0 1_1 Normal classic a", "{a}_{classic}_{1_1}"},
        {pairs, "2 7 2_3 Normal pairs old_town", "{oldtown}_{pairs}_{2_3}"},
        {night, "1 7 1_1 Night classic old_town", "{oldtown}_{classic}_{1_1}_{Night}"},
    };
    for (const Case& c : cases) {
        // Each case sets up the record again in the same context, so it must replace the values of
        // the case before.
        SetupLevelTrackingInfo(c.map, {"home_menu", "coins"});
        const LevelTrackingInfo& level = contexts.Game.Get<LevelTrackingInfo>();
        EXPECT_EQ(fmt::format("{} {} {} {} {} {}", level.LevelNumber, level.LevelId, level.ProgressionId,
                              level.Progression, level.LevelType, level.MapName),
                  c.named);
        EXPECT_EQ(LevelLocation(level), c.location);
        EXPECT_EQ(level.LevelStartLocation + " " + level.UnlockType, "home_menu coins");
    }
}

}  // namespace
