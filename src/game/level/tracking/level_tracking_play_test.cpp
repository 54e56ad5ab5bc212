/*
 * Plays scripts of player actions on the game and waits for the expected journal lines or values.
 * Each test has a temporary folder of its own, and scripts that are given the same folder continue
 * from the same saved data.
 */
#include <gtest/gtest.h>

#include "base/files/temporary_folder.h"
#include "testing/play_script.h"

namespace {

TEST(LevelTracking, AMapIsReportedFromItsStartToItsEnd) {
    const TemporaryFolder folder;
    // The numbers follow one booster: 2 hourglasses are given and the balance becomes 4, AddTime
    // spends 1 and leaves 3, and the exit reports hourglass_used=1 beside the single tapped item,
    // unit_collected=1.
    EXPECT_TRUE(PlayScript(R"(go-on
        load-map harbour Time
        go-on
        wait-for-journal "level_start level=2 level_id=2 progression_id=2_1 "
        give Hourglass 2
        wait-for-journal "the player's boosters_balance is 3,0,4,0,0"
        wait-for-journal "amount=2 balance=4 type=hourglass map_name=old_harbour progression_id=2_1 "
        tap item any
        wait-for-journal " powerup_used= map_name=old_harbour location_id=quay_("
        cheat Trovara "Reduce timer to three seconds"
        tap AddTime
        wait-for-journal "currency_spend location=mode_time amount=1 balance=3 type=hourglass level_id=2 "
        wait-for-journal "trovara_add_time game_mode=2 map_id=harbour "
        wait-for-journal "popup_flow flow_name=time_mode_timeout result=use_hourglass version=3"
        go-home
        wait-for-journal "result=exit map_name=old_harbour area_unlocked=0 unit_collected=1 group_collected=0 slot_unlocked=0 magnifier_used=0 compass_used=0 darts_used=0 hourglass_used=1 "
        )",
                           folder.Path));
}

TEST(GameSessions, StartsAndDaysAreCountedAcrossRuns) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(R"(go-on
        wait 3
        expect sessions.counter 1
        expect sessions.daysPlayed 1
        cheat "04_Device Time" Add1DayToDeviceTime
        wait 1
        expect sessions.daysPlayed 2
        quit)",
                           folder.Path));
    // The second run raises the counter from 1 to 2, while the days stay at the 2 that the first
    // run reached.
    EXPECT_TRUE(PlayScript(R"(go-on
        expect sessions.counter 2
        expect sessions.daysPlayed 2)",
                           folder.Path));
}

}  // namespace
