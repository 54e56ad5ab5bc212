// The limits of texture memory that docs/loading.md states.
#include <gtest/gtest.h>

#include "engine/draw/picture.h"
#include "engine/script/script_player.h"
#include "testing/test_game.h"

TEST(TextureMemory, StaysWithinItsLimitsOnEveryMapAndAtHome) {
    std::string script = "wait 1\ngo-on\n";
    for (const char* world : {"park", "harbour", "station", "coral", "snow"}) {
        script += fmt::format("load-map {0}\nwait 2\ngo-on\nwait 3\nmeasure {0}\n", world);
    }
    script += "go-home\nwait 3\nmeasure home\ntheme Dark\nwait 3\nmeasure home\n";
    script += "open-map cleanup-3\nwait 2\ngo-on\nwait 3\nmeasure challenge\nquit\n";

    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ScriptPlayer player(game.Runs, ParseScript(script, "texture memory"), folder.Path);
    AddAllCommands(player);
    player.AddCommand("measure", [](ScriptCall& call) {
        constexpr std::size_t Megabyte = 1 << 20;
        const std::string place(call.Word(0, "the place"));
        const std::size_t limit = place == "home" ? 96 : place == "challenge" ? 176 : 256;
        EXPECT_LE(The<Pictures>().TextureBytes(), limit * Megabyte) << place;
        return true;
    });
    EXPECT_EQ(game.Runs.Run(), 0);
}
