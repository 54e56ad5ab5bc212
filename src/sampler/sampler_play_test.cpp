/*
 * Plays the sampler by script and checks the level loop through it: levels, hints, ads, purchases,
 * the change between games and what is saved. The scripts compare values of the game and wait for
 * lines of the journal, and several scripts on one folder stand for restarts of the app. The test
 * of the camera steps a TestGame itself, because it changes the device in the middle of play.
 */
#include <gtest/gtest.h>

#include "app/systems/game_switcher_service.h"
#include "app/systems/safe_area.h"
#include "base/files/temporary_folder.h"
#include "engine/device/device.h"
#include "engine/scene/camera.h"
#include "engine/store/store.h"
#include "testing/dev_server.h"
#include "testing/play_script.h"
#include "testing/test_ads.h"
#include "testing/test_game.h"
#include "ui/views/camera_record.h"

namespace {

// JSON members without the braces around them, handed to EnableVideos by the tests in which an
// interstitial has to show.
constexpr const char* Interstitials = R"("fendral_interstitial_enabled": true, "AdFreeSkips": 0)";

TEST(Sampler, PlaysThroughItsLevelsAndLeavesTrovaraAlone) {
    const TemporaryFolder folder;
    EnableVideos(folder.Path, Interstitials);
    // The expected counters follow from the steps. The seven starts are level 1, level 2, its
    // retry after the failure, its restart with the hint, level 3, its retry, and the fourth
    // level. The three completes are levels 1 and 2 and the skipped third. level.level counts from
    // zero, so the fourth level is 3, and with three levels to reuse its content is 0 again.
    EXPECT_TRUE(PlayScript(R"(
        go-on
        tap item any
        cheat Currency.Coins "Coins balance" 77
        wait 1
        expect level {}

        switch-game Sampler
        wait-for-journal "level_start level_id=1 level=1 reused=False level_start_ts="
        expect level.adsBlocked true
        tap PauseButton
        tap InstagramButton
        wait-for-journal "gui_interaction gui_element=instagram"
        tap Start
        tap Star1
        wait-for-journal "level_end level=1 level_id=1 level=1 reused=False duration="
        tap ContinueButton

        wait-for-journal "previous_result=complete progression=Normal version=3"
        expect level.level 1
        expect level.adsBlocked false
        tap Wrong
        wait-for-journal "result=fail meta_data1=0 meta_data2=0 meta_data3=0 version=4"
        tap ContinueButton
        wait-for-journal "ads: closed interstitial"
        tap LevelHintView
        wait-for-journal "level_hint level=2 shown_level=2 reused=False version=1"
        wait-for-journal "previous_result=hint"
        expect level.hint true
        expect level.fails 1
        tap Star1
        expect level.complete false
        tap Star2
        wait-for-journal "hint=True progression=Normal"
        tap ContinueButton
        wait-for-journal "rate trigger=level_complete"

        wait-for-journal "level_start level_id=3 level=3"
        expect level.hint false
        tap RestartButton
        wait-for-journal "result=retry"
        wait-for-journal "ads: closed interstitial"
        tap LevelSkipView
        wait-for-journal "result=skip"
        expect level.retries 1
        wait-for-journal "level_all_complete level=3 completed_levels=2 total_levels=3 version=1"
        tap ContinueButton

        wait-for-journal "level_start level_id=1 level=4 reused=True"
        expect level.level 3
        expect level.content 0
        expect level.highest 2
        expect level.reused true
        expect level.starts 7
        expect level.completes 3

        switch-game Trovara
        go-on
        wait-for "Trovara GameUi"
        expect level {}
        expect player.coins 77
        expect map.found 1
        )",
                           folder.Path));

    // Opened after the script, so it reads what the ended game has saved.
    const Store store(folder.Path);
    for (const auto& [key, value] : store.All())
        EXPECT_FALSE(key.starts_with("Trovara.") && key.find("Level") != key.npos) << key;
}

// The kill comes before the popup is answered, so the second run reaches level.level 1 only if the
// completion was saved by the time the popup showed.
TEST(Sampler, GoesOnWithTheNextLevelAfterItIsKilledOnThePopup) {
    const TemporaryFolder folder;
    // The pause waits for the disk, but tears nothing down.
    ASSERT_TRUE(
        PlayAndKill("switch-game Sampler\ntap Star1\nwait-for \"Sampler LevelCompletePopup\"\npause", folder.Path));
    EXPECT_TRUE(PlayScript("switch-game Sampler\nexpect level.level 1\nexpect level.content 1", folder.Path));
}

// The first run earns the hint, the second finds it and then skips the level, and the third shows
// that the end of the hint was saved along with the step to level.level 1.
TEST(Sampler, AHintOutlastsTheAppButNotItsLevel) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(R"(
        switch-game Sampler
        tap RestartButton
        tap LevelHintView
        wait-for-journal "previous_result=hint"
        )",
                           folder.Path));
    // The hint shows the strip at the first attempt of this run.
    EXPECT_TRUE(PlayScript(R"(
        switch-game Sampler
        expect level.hint true
        tap LevelSkipView
        tap ContinueButton
        wait-for-journal "level_start level_id=2"
        )",
                           folder.Path));
    EXPECT_TRUE(PlayScript("switch-game Sampler\nexpect level.level 1\nexpect level.hint false", folder.Path));
}

TEST(Sampler, ALateVideoRewardsOnlyTheAttemptThatAsked) {
    const TemporaryFolder folder;
    EnableVideos(folder.Path);
    // NextLevel leaves the level while the video for the skip is still under way. The 12 seconds
    // let it end; a reward given to the wrong attempt would then complete the new level.
    EXPECT_TRUE(PlayScript(R"(
        switch-game Sampler 2
        tap RestartButton
        wait 2
        wait-for-journal "ads: loaded rewarded"
        tap LevelSkipView
        wait 1
        cheat Levels NextLevel
        wait 12
        expect level.level 2
        expect level.complete false
        )",
                           folder.Path));
}

TEST(Sampler, SellsTheRemovalOfAdsAndLeavesOtherPurchasesToTrovara) {
    const TemporaryFolder folder;
    // The coins are paid for while the sampler runs and checked after the return to Trovara. The
    // removal of ads has to hold in both games.
    EXPECT_TRUE(PlayScript(R"(
        go-on
        answer store later
        buy coins_300
        tap AsyncLoading/Cancel
        switch-game Sampler
        wait-for-journal "Store: 'coins_300' is paid"

        answer store yes
        tap PauseButton
        tap NoAdsButton
        wait-for IapSuccessPopup
        expect store.noAds.permanent true
        go-on

        switch-game Trovara
        go-on
        expect store.noAds.permanent true
        expect player.coins 400
        )",
                           folder.Path));
}

// The second taps go by position, because a tap by name would wait for the button.
TEST(Sampler, ASecondTapDuringAnAdOrTheRatingDoesNothing) {
    const TemporaryFolder folder;
    EnableVideos(folder.Path, Interstitials);
    // The two positions are those of the restart and continue buttons and have to follow them when
    // the layout changes, or the second taps would test nothing. The starts are 1 for the switch,
    // then 2, 3 and 4 after the restart, the failure and the completion, so a second tap that
    // worked would show as one too many.
    EXPECT_TRUE(PlayScript(R"(
        switch-game Sampler 2
        wait-for-journal "ads: loaded interstitial"
        answer store later
        tap RestartButton
        tap 988 118
        wait 12
        expect level.retries 1
        expect level.starts 2

        tap Wrong
        tap ContinueButton
        tap 540 1245
        wait 12
        expect level.starts 3

        cheat Levels LevelComplete
        tap ContinueButton
        tap 540 1245
        wait 12
        expect level.level 2
        expect level.starts 4
        )",
                           folder.Path));
}

TEST(Sampler, ItsMenuStaysUncoveredWhenTheLevelEndsWhilePaused) {
    const TemporaryFolder folder;
    // The level completes just before the pause. Its popup has to wait through the 5 seconds of
    // the menu and come once Start is tapped.
    EXPECT_TRUE(PlayScript(R"(
        switch-game Sampler
        tap Star1
        tap PauseButton
        wait 5
        expect views.open.0 "Sampler MainMenu"
        tap Start
        wait-for "Sampler LevelCompletePopup"
        )",
                           folder.Path));
}

TEST(Sampler, AGameSwitchLeavesNothingBehind) {
    const struct {
        const char *When, *Script;
    } cases[] = {
        {"during the delay", "switch-game Sampler\ntap Star1\nwait 0.2"},
        {"on a popup", "switch-game Sampler\ntap Wrong\nwait 2"},
        {"during an ad", "switch-game Sampler 3\ntap Wrong\nwait 3\ntap ContinueButton\nwait 1"},
    };
    for (const auto& c : cases) {
        const TemporaryFolder folder;
        EnableVideos(folder.Path, Interstitials);
        // The 11 seconds in Trovara give leftovers time to show. The return to the sampler then
        // checks that an ad cut short by the switch does not leave the ads blocked.
        EXPECT_TRUE(PlayScript(std::string(c.Script) + R"(
            switch-game Trovara
            wait 11
            expect views.open.0 "Trovara TapToPlayMenu"
            expect level {}
            switch-game Sampler 2
            expect level.adsBlocked false
            )",
                               folder.Path))
            << c.When;
    }
}

}  // namespace

TEST(Sampler, ItsCameraFitsBetweenTheNotches) {
    const TemporaryFolder folder;
    TestGame game{folder.Path};
    ASSERT_TRUE(game.RunUntilPlaying());
    The<GameSwitcherService>().SwitchGame("Sampler");
    // Waits until the level can be played, since CameraRecord is read from the game right after.
    ASSERT_TRUE(game.RunUntil([] { return The<Interface>().FindToTap("Star1"); }));
    const Camera& camera = *Game().Get<CameraRecord>().Value;
    // A copied number, because `camera` is a reference and shows the new height after the frame
    // below.
    const float before = camera.HalfHeight;
    The<Device>().NotchBottom = 320;
    UpdateSafeArea();
    game.Runs.Frame();
    EXPECT_FLOAT_EQ(camera.HalfHeight, before * 1.2f);
}

TEST(Sampler, ThePublisherHearsOfItsLevels) {
    const DevServer server(R"({"answers": {"/v3/open": {"compliance": {"tos": {"required": false}}}}})");
    // Waiting for the status 200 with each event checks that the server accepted it, not just that
    // it was sent. The server is declared first and so outlives the play, which uses its folder.
    EXPECT_TRUE(PlayScript(R"(
        wait-for-journal "analytics: level_start"
        go-on
        switch-game Sampler
        wait-for-journal "/v3/event 200 level_started"
        tap Star1
        wait-for-journal "/v3/event 200 level_completed"
        tap ContinueButton
        wait-for-journal "/v3/event 200 level_started"
        tap Wrong
        wait-for-journal "/v3/event 200 level_failed"
        )",
                           server.Player));
}
