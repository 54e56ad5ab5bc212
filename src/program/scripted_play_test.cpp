// The whole game, played by scripts. A run begins with what the one before left.
#include <gtest/gtest.h>

#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "testing/play_script.h"

namespace {

// Puts the newline before each command, because the raw string in front ends without one and the
// one behind begins with one. Finds(2) is "\ntap item any\ntap item any", and a count of zero or
// less gives an empty string.
std::string Finds(int count) {
    std::string lines;
    while (count-- > 0) lines += "\ntap item any";
    return lines;
}

// The errors are tolerated in each run of the case, not just in the one that provokes them. A case
// that leaves them out gives PlayScript an empty list.
struct Case {
    const char* Name;
    std::vector<std::string> Runs;
    std::vector<std::string_view> ToleratedErrors;
};
// The numbers of a case hang together. In the long one the finds 14 + 14 + 12 + 23 make the 63
// units that the journal reports for the finished map, the same 63 that "Collect all" must reach,
// so a change to the number of items on that map touches both cases. Where MapCompletePopup is
// opened twice, the first close must leave the other one at views.open.0.
const Case Cases[] = {
    {"settings hold",
     {R"(
wait-for "Trovara TapToPlayMenu"
open "Trovara SettingsScreen"
tap SetMusic
tap SetSound
tap SetVibration
tap SetDark
expect player.settings.sound false
quit)",
      R"(
wait-for "Trovara TapToPlayMenu"
expect player.settings.music false
expect player.settings.sound false
expect player.settings.vibration false
expect player.settings.theme Dark
open "Trovara SettingsScreen"
tap SetSound
expect player.settings.sound true
key Escape
wait 1
expect views.open.0 "Trovara TapToPlayMenu"
quit)",
      R"(
wait-for "Trovara TapToPlayMenu"
expect player.settings.music false
expect player.settings.sound true
quit)"}},
    {"popups stay open while the language changes", {R"(
wait-for "Trovara TapToPlayMenu"
tap Play
wait 1
open "Trovara SettingsScreen"
open MapCompletePopup
open MapCompletePopup
wait-for MapCompletePopup
language German
theme Dark
wait 0.2
expect views.open.0 MapCompletePopup
close MapCompletePopup
wait 0.5
expect views.open.0 MapCompletePopup
close MapCompletePopup
wait 0.5
tap SetSound
expect player.settings.sound false
key Escape
wait 3
expect views.open.0 TutorialScreen
key Escape
wait 1
expect views.open.0 "Trovara GameUi"
quit)"}},
    {"offline the game starts and plays, and the Store tab fills itself later",
     {R"(
network none
go-on
tap item any
expect map.found 1
go-home
tap tab Store
wait 1
expect store.listed []
network local
wait 4
expect store.listed.0 explorer_chest
quit)"},
     {"the online services did not start"}},
    {"testers finish a map and open all others", {R"(
wait-for "Trovara TapToPlayMenu"
tap Play
wait-for "Trovara GameUi"
wait 1
key F1
tap "Collect one"
expect map.found 1
tap "Collect all"
expect map.found 63
wait-for GameModeRewardPopup
expect map.complete true
expect player.worlds.4.unlocked false
cheat Trovara "Unlock all maps"
wait-for "Trovara MainMenu"
expect player.worlds.4.unlocked true
cheat "Game Switcher" Unload
wait 0.5
expect views.open []
cheat "Game Switcher" Trovara
wait-for "Trovara MainMenu"
quit)"}},
    {"from the first start to the next world and home",
     {R"(
wait-for "Trovara TapToPlayMenu"
key Escape
go-on)" + Finds(14) +
          R"(
wait-for "Trovara UnlockNextAreaPopup"
key Escape
go-on)" + Finds(14) +
          R"(
wait-for "Trovara UnlockNextAreaPopup"
go-on)" + Finds(12) +
          R"(
wait-for CompassUnlockedPopup
go-on
expect boosters.active Compass)" +
          Finds(23) +
          R"(
wait-for GameModeRewardPopup
tap OpenChest
tap Close
wait-for MapCompleteUnlockPopup
key Escape
wait-for ProgressChestPopup
tap ClaimButton
wait-for StarterPackOfferPopup
go-on
expect map.id harbour
tap item any
tap HomeButton
go-home
wait-for DailyBonusPopup
tap ClaimButton
wait 3
key Escape
expect views.open.0 "Trovara MainMenu"
expect map {}
wait-for-journal "level_start level=1 level_id=1 progression_id=1_1 location=game_start"
wait-for-journal "item_collect"
wait-for-journal "location=area_unlocked_"
wait-for-journal "result=complete map_name=city_park area_unlocked=2 unit_collected=63"
wait-for-journal "screen_view screen_name=mapcompleteunlock"
wait-for-journal "level_start level=2"
wait-for-journal "result=exit map_name=old_harbour area_unlocked=0 unit_collected=1 "
tap PlayButton
wait 3
expect map.found 1
expect views.open.0 "Trovara GameUi"
key Escape
wait-for "Trovara MainMenu"
quit)",
      R"(
wait-for "Trovara MainMenu"
expect player.coins 290
expect player.worlds.1.unlocked true
expect player.worlds.2.unlocked false
tap PlayButton
wait 0.2
go-home
wait 1
expect views.open.0 "Trovara MainMenu"
expect map {}
quit)"}},
};

}  // namespace

// EXPECT lets the remaining runs and cases play after a failure, so one failed run can bring down
// later runs of its case, which build on it.
TEST(Scripted, RunsEndWell) {
    for (const Case& c : Cases) {
        // Made anew for each case, so that none starts with the settings or progress of another,
        // but outside the inner loop, because the next run needs what was saved.
        const TemporaryFolder folder;
        for (const std::string& run : c.Runs) EXPECT_TRUE(PlayScript(run, folder.Path, c.ToleratedErrors)) << c.Name;
    }
}

// Each tap checks that nothing hangs out of the popup.
TEST(Scripted, TheHighestPopupsFitIntoALowWindowAboveTheBanner) {
    const TemporaryFolder folder;
    // Has to be on disk before PlayScript starts the game in this folder.
    WriteFile(folder.Path / "remote.json",
              R"({"fendral_banner_enabled": "true", "Shop_NoAdsBundleExperimentVersion": 3,
                  "Trovara_MinimumTotalItemCollectedForProgressChestMultiplier": -1})");
    // The coins are set to 0 so that offering the Compass for coins ends at
    // BoosterOutOfCurrencyPopupView. A name such as "Trovara NoAdsPopup/Close" picks the button
    // inside one view.
    EXPECT_TRUE(PlayScript(R"(
screen 1366 768
go-on
load-map harbour
open-chest MapComplete double
tap CancelButton
wait 3
cheat Currency.Coins "Coins balance" 0
offer-booster Compass coins
tap BoosterOutOfCurrencyPopupView/Close
wait 1
open "Trovara NoAdsPopup"
tap "Trovara NoAdsPopup/Close"
wait 1
open-map hard-1
find all
tap "MapResultPopup HardMode Success/CancelButton"
wait-for "Trovara MainMenu")",
                           folder.Path));
}
