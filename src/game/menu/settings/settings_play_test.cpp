/*
 * Plays scripts against the settings screen. One test taps the switches and checks the saved
 * values over two runs; the other checks which buttons can be tapped on a phone and on a desktop.
 */
#include "engine/script/script_player.h"
#include "testing/play_script.h"
#include "testing/test_game.h"

namespace {

class Settings : public PlayerTest {};

TEST_F(Settings, EachSwitchShowsItsOwnStateAndIsSaved) {
    const std::string tapAll = R"(
        open "Trovara SettingsScreen"
        tap SetSound
        tap SetVibration
        tap SetDark
        close "Trovara SettingsScreen"
        wait 1
    )";
    // Music is not tapped and has to stay on, which shows that the other switches leave it alone.
    const std::string changed = R"(
        expect player.settings.music true
        expect player.settings.sound false
        expect player.settings.vibration false
        expect player.settings.theme Dark
    )";
    EXPECT_TRUE(Play("go-on\ngo-home\n" + tapAll + changed));
    // The changed values are expected before anything is tapped, so they must come from what the
    // first run saved.
    EXPECT_TRUE(Play("go-on\n" + changed + tapAll + R"(
        expect player.settings.sound true
        expect player.settings.vibration true
        expect player.settings.theme Default
    )"));
}

TEST_F(Settings, OfferOnlyWhatTheDeviceCanDo) {
    TestGame game(folder.Path);
    ScriptPlayer player(game.Runs, {}, {});
    AddAllCommands(player);
    const auto play = [&](std::string_view line) { EXPECT_TRUE(game.RunUntil(player.Start(line))) << line; };
    play("wait 3");
    for (const bool isPhone : {true, false}) {
        play(isPhone ? "device phone" : "device desktop");
        // Opened anew for each device, because the screen reads the device's abilities when it is
        // linked.
        play("open \"Trovara SettingsScreen\"");
        play("wait 1");
        EXPECT_EQ(bool(The<Interface>().FindToTap("SetVibration")), isPhone);
        EXPECT_EQ(bool(The<Interface>().FindToTap("Rate")), isPhone);
        EXPECT_TRUE(The<Interface>().FindToTap("SetSound"));
        play("close \"Trovara SettingsScreen\"");
        play("wait 1");
    }
}

}  // namespace
