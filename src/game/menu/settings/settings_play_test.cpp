#include "testing/play_script.h"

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
    const std::string changed = R"(
        expect player.settings.music true
        expect player.settings.sound false
        expect player.settings.vibration false
        expect player.settings.theme Dark
    )";
    EXPECT_TRUE(Play("go-on\ngo-home\n" + tapAll + changed));
    EXPECT_TRUE(Play("go-on\n" + changed + tapAll + R"(
        expect player.settings.sound true
        expect player.settings.vibration true
        expect player.settings.theme Default
    )"));
}

}  // namespace
