/*
 * Each test opens maps of the test worlds through SetupLevelTrackingInfo and reads back the single
 * LevelTrackingInfo record, its fields joined into one string so that a mismatch shows them
 * together. The second test first places the mode records from which the other modes take their
 * numbers. The last one goes through GetAdCallParameters, which also depends on MapDataRecord.
 */
#include "game/map/tracking/level_tracking_info.h"

#include "base/text/text.h"
#include "game/map/map_records.h"
#include "game/map/tracking/mode_tracking_records.h"
#include "game/model/daily/daily_event_month_data.h"
#include "game/model/progression/test_worlds.h"
#include "services/ads/ad_service.h"

namespace {

class LevelTrackingTest : public TestWorlds {
protected:
    Contexts contexts;
};

TEST_F(LevelTrackingTest, LevelsAreNamedByTheirPlaceOnTheProgression) {
    worlds[1].Name = "Old Town";
    worlds[1].TrackingId = 7;
    // Two completions make the next opening the third, hence "2_3" for level 2.
    saved::CompletedCount[pairs.Id].Set(2);
    struct Case {
        const MapData& map;
        const char *named, *location;
    };
    // The two forms of the world's name differ: "Old Town" is "old_town" as MapName but
    // "{oldtown}" in the location. A night map also gets "{Night}" at the end.
    const Case cases[] = {
        {classic[0], "1 0 1_1 Normal classic a", "{a}_{classic}_{1_1}"},
        {pairs, "2 7 2_3 Normal pairs old_town", "{oldtown}_{pairs}_{2_3}"},
        {night, "1 7 1_1 Night classic old_town", "{oldtown}_{classic}_{1_1}_{Night}"},
    };
    for (const Case& c : cases) {
        SetupLevelTrackingInfo(c.map, {"home_menu", "coins"});
        const LevelTrackingInfo& level = contexts.Game.Get<LevelTrackingInfo>();
        EXPECT_EQ(fmt::format("{} {} {} {} {} {}", level.LevelNumber, level.LevelId, level.ProgressionId,
                              level.Progression, level.LevelType, level.MapName),
                  c.named);
        EXPECT_EQ(LevelLocation(level), c.location);
        EXPECT_EQ(level.LevelStartLocation + " " + level.UnlockType, "home_menu coins");
    }
}

TEST_F(LevelTrackingTest, OtherModesHaveTheirOwnNumbers) {
    GameContext& game = contexts.Game;
    game.Replace(PvpTracking{12});
    game.Replace(JourneyTracking{.MapIndex = 1, .MapStepIndex = 3, .MapStepTotalIndex = 9});
    game.Replace(TimeLimitedEventTracking{"TimeLimitedEvent_WeekendHunt"});
    game.Replace(TimeLimitedEventCurrentLevel{4});
    const auto named = [&](GameMode type) {
        const GameModeData mode{.Type = type};
        classic[0].GameModeOverride = &mode;
        SetupLevelTrackingInfo(classic[0], {});
        // `mode` ends with this call, so the map must not keep pointing at it.
        classic[0].GameModeOverride = nullptr;
        const LevelTrackingInfo& level = game.Get<LevelTrackingInfo>();
        return fmt::format("{} {} {} {} {}", level.LevelNumber, level.LevelId, level.ProgressionId, level.Progression,
                           level.LevelType);
    };
    EXPECT_EQ(named(GameMode::Pvp), "-1 12 -1_1 PVP pvp");
    // The journey indices are zero-based: step 3 gives level 4 and map 1 gives "2_4", while the
    // total index 9 is passed on unchanged as LevelId.
    EXPECT_EQ(named(GameMode::Journey), "4 9 2_4 journey journey_normal");
    EXPECT_EQ(named(GameMode::TimeLimitedEvent), "5 0 5_1 Events weekend_hunt");
    EXPECT_EQ(named(GameMode::SkelvarFest), "-1 0  Trv_fest trv_fest");

    DateTime now;
    ASSERT_TRUE(FromText("2024-12-09T10:00:00Z", now));
    clock.SetDeviceTime(now);
    const DailyEventMonthData december{2024, 12}, november{2024, 11};
    game.Replace(DailyEventCurrentDay{7});
    game.Replace(DailyEventMonthDataRecord{&december});
    // Today is 9 December and the chosen day is the 7th. Counting back from today gives 9, 8, 7,
    // so level 3.
    EXPECT_EQ(named(GameMode::Classic), "3 0 2024127_1 Daily daily_classic");
    game.Replace(DailyEventMonthDataRecord{&november});
    // For an earlier month the count starts at its last day: from 30 November back to the 7th is
    // 24.
    EXPECT_EQ(named(GameMode::Classic), "24 0 2024117_1 Daily daily_classic");
}

TEST_F(LevelTrackingTest, AdRequestsNameTheLevelOnlyOnAMap) {
    const auto described = [](std::string_view details) {
        const AdCallParameters where = GetAdCallParameters("Level", "respawn", details);
        return where.AdLocation + " " + where.Details;
    };
    // Setting up the tracking record alone does not count as being on a map. The location and the
    // night prefix appear once MapDataRecord is there.
    SetupLevelTrackingInfo(night, {});
    EXPECT_EQ(described("D"), "respawn D");
    contexts.Game.Replace(MapDataRecord{&night});
    EXPECT_EQ(described(""), "Night_Mode_respawn {b}_{classic}_{1_1}_{Night}");
    EXPECT_EQ(described("D"), "Night_Mode_respawn {b}_{classic}_{1_1}_{Night}_{D}");
}

}  // namespace
