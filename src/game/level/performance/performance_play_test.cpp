/*
 * Plays a whole game by script through a pause of 600 and searches the journal for a frame spike,
 * which the pause must not cause.
 */
#include <gtest/gtest.h>

#include "engine/device/journal.h"
#include "engine/script/script_player.h"
#include "testing/test_game.h"

TEST(PerformanceInPlay, APauseIsNoSlowFrame) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ScriptPlayer player(game.Runs, ParseScript("wait 1\ngo-on\npause 600\nwait 1\nquit", "pause"), folder.Path);
    AddAllCommands(player);
    ASSERT_EQ(game.Runs.Run(), 0);
    for (const std::string& line : The<Journal>().Lines()) EXPECT_EQ(line.find("frame_spike"), line.npos) << line;
}
