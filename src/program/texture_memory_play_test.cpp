// The limits of texture memory that docs/loading.md states.
#include <gtest/gtest.h>

#include "engine/draw/picture.h"
#include "engine/script/script_player.h"
#include "engine/store/store.h"
#include "testing/test_game.h"

// Plays the script, in which `measure PLACE` compares the memory with the limit of that place.
static void PlayAndMeasure(const TemporaryFolder& folder, const std::string& script) {
    TestGame game(folder.Path);
    ScriptPlayer player(game.Runs, ParseScript(script, "texture memory"), folder.Path);
    AddAllCommands(player);
    player.AddCommand("measure", [](ScriptCall& call) {
        constexpr std::size_t Megabyte = 1 << 20;
        const std::string place(call.Word(0, "the place"));
        // Limits are in megabytes of 1,048,576 bytes: 96 at home, which makes 100,663,296, and 176
        // on a challenge. Every other place, such as `park`, gets 256.
        const std::size_t limit = place == "home" ? 96 : place == "challenge" ? 176 : 256;
        EXPECT_LE(The<Pictures>().TextureBytes(), limit * Megabyte) << place;
        return true;
    });
    EXPECT_EQ(game.Runs.Run(), 0);
}

TEST(TextureMemory, StaysWithinItsLimitsOnEveryMapAndAtHome) {
    std::string script = "wait 1\ngo-on\n";
    for (const char* world : {"park", "harbour", "station", "coral", "snow"}) {
        // One game plays the five maps in a row, so pictures that stay in memory from an earlier
        // map count against the limit of the later ones.
        script += fmt::format("load-map {0}\nwait 2\ngo-on\nwait 3\nmeasure {0}\n", world);
    }
    // Home is measured again after the change of theme, so that pictures kept for the old theme
    // would count too.
    script += "go-home\nwait 3\nmeasure home\ntheme Dark\nwait 3\nmeasure home\n";
    script += "open-map cleanup-3\nwait 2\ngo-on\nwait 3\nmeasure challenge\nquit\n";
    PlayAndMeasure(TemporaryFolder(), script);
}

// The pass has the most pictures of all screens that open over a map.
TEST(TextureMemory, HoldsTheTrackOfThePassOnTheLargestMaps) {
    const TemporaryFolder folder;
    {
        // The store goes out of scope with this block, before the game opens the same folder. With
        // the 161 items saved here, the one find in the script makes 162, after which the pass
        // must be active.
        Store saved(folder.Path);
        saved.SetInt("Game.Trovara.TotalCollectedItemsInAllMaps", 161);
        saved.SetInt("Game.Trovara.Compass.TutorialComplete", 1);
    }
    PlayAndMeasure(folder, R"(
        wait 1
        go-on
        tap item any
        go-on
        expect pass.active true
        wait 4
        go-on
        tap OpenBattlePass
        tap ContinueButton
        wait 1
        measure park
        go-on
        load-map station
        go-on
        tap OpenBattlePass
        wait 1
        measure station
        quit)");
}
