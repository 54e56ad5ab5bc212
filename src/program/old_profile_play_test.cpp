// Profiles that earlier versions of the game saved. The files in src/testing/profiles are never written again.
#include <gtest/gtest.h>

#include "base/files/temporary_folder.h"
#include "testing/play_script.h"

TEST(OldProfile, LoadsWithAllItsProgress) {
    const TemporaryFolder folder;
    std::filesystem::copy_file("src/testing/profiles/two_worlds_done.db", folder.Path / "player.db");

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
