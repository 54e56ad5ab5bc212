// Profiles that earlier versions of the game saved. The files in src/testing/profiles are never written again.
#include <gtest/gtest.h>

#include "base/files/temporary_folder.h"
#include "testing/play_script.h"

class OldProfile : public testing::Test {
protected:
    void Restore(const std::string& profile) const {
        std::filesystem::copy_file("src/testing/profiles/" + profile, folder.Path / "player.db");
    }

    const TemporaryFolder folder;
};

TEST_F(OldProfile, LoadsWithAllItsProgress) {
    Restore("two_worlds_done.db");
    EXPECT_TRUE(PlayScript(R"(
wait 3
expect player.coins 300  # its own 200 and the starting coins
expect wallet.GC 0
expect player.consumables.Hourglass 4  # its own 2 and the starting inventory
expect player.settings.music false
expect player.worlds.0.completed true
expect player.worlds.1.completed true
expect player.worlds.2.unlocked true
expect player.worlds.2.completed false
expect player.worlds.3.unlocked false
load-map station
expect map.found 7
expect map.items.0.id snail
expect map.items.0.found true
expect map.items.2.id trophy
expect map.items.2.found false
tap item trophy
wait 1
expect map.found 8
quit)",
                           folder.Path));
}

// A half-searched world, an open season with gifts to claim, a race, a duel weekend, a full chest, a runaway and a
// pass for all maps.
TEST_F(OldProfile, GoesOnWithAllThatHadBegun) {
    Restore("in_the_middle.db");
    EXPECT_TRUE(PlayScript(R"(
set-clock 2027-01-16T18:00:00
wait 3
expect player.coins 2956
expect player.settings.music false
expect profile.name Otter
expect league.finds 4
expect league.rank 1008
expect league.players 1166
expect league.findsToPopup 23
expect league.joins 3
expect league.weekStart "2027-01-16 03:00:00"
expect duel.cups 2
expect duel.weekend.cups 1
expect jumble.best 80
expect journey.stars.0.stars 3
expect journey.upgrades.hamburger 1
expect store.history ["premium_vikings_reduced","pass_golden_ticket"]
expect premium.items 2
expect pass.level 4
expect pass.totalTokens 13
expect pass.goldenTicket true
expect pass.rewards.0.state Claimed
load-map vikings
expect map.found 8
expect pickups.coinsFound 1
expect wanted.quest koala
expect wanted.completed 2
expect boosters.unlocked {"Compass":true,"Hourglass":true,"MagnifyingGlass":true,"Darts":true,"Lantern":true}
expect daily.chest.state Completed
expect daily.set.id alien-monster
expect player.consumables.MagnifyingGlass 6
tap OpenBattlePass
tap Free1
wait 1
expect player.consumables.MagnifyingGlass 7
quit)",
                           folder.Path));

    // The pass for all maps lasts seven days. A clock that is eleven days behind adds none.
    EXPECT_TRUE(PlayScript(R"(
set-clock 2027-01-05T10:00:00
wait 3
set-clock 2027-01-09T10:00:00
wait 1
set-clock 2027-01-13T10:00:00
wait 1
expect premium.passSeconds 0
quit)",
                           folder.Path));
}
