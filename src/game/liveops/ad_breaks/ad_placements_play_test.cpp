// The game's own places for ads: breaks, the coin multiplier, boards, sponsored scenery and the promotion panel.
#include <nlohmann/json.hpp>

#include "engine/device/device.h"
#include "engine/script/script_player.h"
#include "game/economy/coin_multiplier/coin_multiplier.h"
#include "game/level/ad_boards/ambro_ads_board_view.h"
#include "game/liveops/ad_breaks/ad_break_service.h"
#include "game/map/level_timer_records.h"
#include "game/menu/xpromo/xpromo.h"
#include "game/model/worlds/map_user_data.h"
#include "services/ads/ad_service.h"
#include "testing/dev_server.h"
#include "testing/play_script.h"
#include "testing/test_ads.h"
#include "testing/test_game.h"

namespace {

// Plays the ad placements in a running game and checks the printed state, the journal and the open
// views, while a few pure functions are called directly. Most tests put remote settings into a
// fresh folder and then play a script, often one that begins with these lines to get onto the
// harbour map. The folder also holds the player's save, so a test that plays twice in one folder
// sees what the first run left. Settings therefore have to be written before the run that should
// use them.
const std::string OnHarbour = "go-on\nload-map harbour\ngo-on\nwait 3\n";
// Ends in a comma because it is a fragment of JSON, so another setting has to follow it.
const std::string NoInterval = R"("AdFreeSkips": 0, )";

TEST(AdBreaks, TheLastEntryThatIsReachedGivesTheInterval) {
    // 299 finds do not reach the entry for 300, and 300 finds do. The order in the text decides,
    // not the size: with 300 first and 0 last, 500 finds still give {5, 60}. Spaces and a plus
    // sign are accepted. An entry with a bad number is dropped whole, and if no entry is left the
    // result is {7, 90}.
    const struct {
        const char* Table;
        int Total;
        AdBreakService::Interval Expected;
    } cases[] = {
        {"0,5,60;300,7,91", 299, {5, 60}},
        {"0,5,60; 300 ,+7,91", 300, {7, 91}},
        {"300,7,91;0,5,60", 500, {5, 60}},
        {"0,x,60;;300", 500, {7, 90}},
        {"", 0, {7, 90}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(AdBreakService::GetInterstitialItemSecondsData(c.Table, c.Total), c.Expected) << c.Table;
    }
}

TEST(AdBreaks, ComeByFindsAndByTimeUntilAdsAreDisabled) {
    const TemporaryFolder folder;
    // From 0 finds on, a break is due after 2 items or after 9 seconds.
    EnableAllAds(folder.Path, NoInterval + R"("Trovara_InterstitialIntervalData": "0,2,9")");
    // The first break comes by finds, since the second item opens it. Its ad sets the count back
    // to 2, and the next popup comes with no further find, so by time. That ad fails to show, yet
    // the popup closes. Once ads are disabled, a wait of 10 seconds outlasts the interval of 9 and
    // nothing opens.
    EXPECT_TRUE(PlayScript(OnHarbour + R"(
        cheat Trovara "Collect one"
        wait 0.1
        expect ads.break.items 1
        cheat Trovara "Collect one"
        tap AdBreakAmazingPopup/ContinueButton
        wait-for-journal "ads: closed interstitial"
        wait 0.1
        expect ads.interstitials 1
        expect ads.break.items 2
        wait-for AdBreakAmazingPopup
        ad-network interstitial fails-to-show
        tap ContinueButton
        wait-for "Trovara GameUi"
        cheat Ads "Disable ads"
        wait 10
        expect views.open.0 "Trovara GameUi"
        expect ads.banner false)",
                           folder.Path));
}

TEST(AdBreaks, ComeAfterTheNewAreaWasSeen) {
    const TemporaryFolder folder;
    // One item is enough, and 900 seconds are too long for time to be the cause.
    EnableAllAds(folder.Path, NoInterval + R"("Trovara_InterstitialIntervalData": "0,1,900")");
    // One second after GoButton the game view must still be on top, and only then may the popup
    // come.
    EXPECT_TRUE(PlayScript(OnHarbour + R"(
        cheat Trovara "Unlock next area"
        tap GoButton
        wait 1
        expect views.open.0 "Trovara GameUi"
        wait-for AdBreakAmazingPopup)",
                           folder.Path));
}

TEST(AdBreaks, OneThatIsDueWithTheLastFindComesOnTheNextMap) {
    const TemporaryFolder folder;
    EnableAllAds(folder.Path, NoInterval + R"("Trovara_InterstitialIntervalData": "0,2,900")");
    // One find on the second map is enough although the interval is 2. Had the count started anew
    // there, one item would still be missing.
    EXPECT_TRUE(PlayScript(OnHarbour + R"(
        cheat Trovara "Collect one"
        wait 0.1
        cheat Trovara "Collect all"
        wait 5
        load-map station
        go-on
        cheat Trovara "Collect one"
        wait-for AdBreakAmazingPopup)",
                           folder.Path));
}

TEST(AdBreaks, TimeStandsStillOnAFinishedMap) {
    const TemporaryFolder folder;
    EnableAllAds(folder.Path, NoInterval + R"("Trovara_InterstitialIntervalData": "0,100,9")");
    // With 1 second left the map is finished, and the 5 seconds that follow would use it up if the
    // timer still ran. On the next map the rest runs out and the break comes.
    EXPECT_TRUE(PlayScript(OnHarbour + R"(
        wait-until ads.break.seconds 1
        cheat Trovara "Collect all"
        wait 5
        expect ads.break.seconds 1
        load-map station
        wait-for AdBreakAmazingPopup)",
                           folder.Path));
}

TEST(AdBreaks, TheTimerStandsStillUntilTheLastOfTwoHasEnded) {
    const TemporaryFolder folder;
    EnableAllAds(folder.Path, R"("AdFreeSkips": 0)");
    TestGame game(folder.Path);
    // This script only waits, to keep the player busy. The lines under test are started one by
    // one, so that the test can read the timer between them.
    ScriptPlayer script(game.Runs, ParseScript("wait 100000", "breaks"), folder.Path);
    AddAllCommands(script);
    const auto play = [&](std::initializer_list<std::string_view> lines) {
        // Each line has to end before the next one starts. A line that fails is named, and the
        // later ones still run.
        for (const std::string_view line : lines) EXPECT_TRUE(game.RunUntil(script.Start(line))) << line;
    };
    const auto seconds = [] { return Game().Get<LevelTimer>().Value; };
    play({"wait 3", "go-on", "open-map park-time", "go-on", "wait 2", "tap 540 900", "wait 1"});

    const float before = seconds();
    // Two breaks are forced and only one is continued, so the pause has to outlast the first.
    play({R"(cheat Ads "Force ad break")", R"(cheat Ads "Force ad break")", "tap ContinueButton", "wait 5"});
    EXPECT_TRUE(Game().Has<LevelTimerPaused>());
    // Exact equality is meant: the timer may not move by even one step.
    EXPECT_EQ(seconds(), before);
    play({"tap ContinueButton", "wait 7"});
    // The level timer counts down, so a smaller value shows that it runs again.
    EXPECT_LT(seconds(), before);
}

TEST(AdBreaks, AFullBarRaisesTheLevelWhichIsSaved) {
    const TemporaryFolder folder;
    const std::string levels =
        R"("Trovara_AdBreakConfigVersionAndroid": 2, "Trovara_InterstitialIntervalData": "0,1,60")";
    const std::string find = "cheat Trovara \"Collect one\"\n";
    EnableAllAds(folder.Path, levels);
    // With an interval of one item a single find fills the bar, so the level goes from 0 to 1
    // along with the popup.
    EXPECT_TRUE(
        PlayScript(OnHarbour + find + "tap AdBreakLevelUpPopup/ContinueButton\nexpect ads.break.level 1", folder.Path));

    // Replaces the settings from EnableAllAds with the levels alone, while the save in the folder
    // stays.
    WriteFile(folder.Path / "remote.json", "{" + levels + "}");
    // Level 1 is expected before any find, so it can only come from the save. The find that
    // follows must then open no popup.
    EXPECT_TRUE(
        PlayScript(OnHarbour + "expect ads.break.level 1\n" + find + "wait 3\nexpect views.open.0 \"Trovara GameUi\"",
                   folder.Path))
        << "an offline player sees no popup";
}

TEST(CoinMultiplier, SkipsBadEntries) {
    // Commas and semicolons both separate. The empty entry, x and -1 are dropped, and the order of
    // the rest is kept.
    EXPECT_EQ(InteractiveCoinMultiplier::ParseMultipliers("2, 3;;x,-1;5"), (std::vector{2, 3, 5}));
}

TEST(CoinMultiplier, PaysOnceWhatItShowed) {
    const TemporaryFolder folder;
    EnableVideos(folder.Path, R"("Trovara_MinimumTotalItemCollectedForProgressChestMultiplier": -1,
                                 "Trovara_MinimumTotalItemCollectedForNewAreaMultiplier": -1,
                                 "Trovara_CompassUnlockCollectCount": "9999")");
    // Coins start at 100. Skipping the video pays nothing yet, and two Escapes pay the chest only
    // once, giving 200. The first new area pays 20 times 3, giving 260. Leaving for home pays the
    // plain 20, both from the open popup (280) and before waiting for it (300).
    EXPECT_TRUE(PlayScript(OnHarbour + R"(
        open-chest MapComplete double
        tap RvButton
        tap Skip
        wait 0.1
        expect multiplier.moving true
        expect player.coins 100
        key Escape
        key Escape
        wait 3
        expect player.coins 200

        load-map harbour
        go-on
        cheat Trovara "Unlock next area"
        tap RvButton
        expect multiplier.baseReward 20
        expect multiplier.multiplier 3
        key Escape
        wait-for "Trovara GameUi"
        expect player.coins 260

        load-map station
        go-on
        cheat Trovara "Unlock next area"
        wait-for "Trovara UnlockNextAreaPopup"
        go-home
        wait 2
        expect player.coins 280

        load-map coral
        go-on
        cheat Trovara "Unlock next area"
        go-home
        wait 2
        expect player.coins 300)",
                           folder.Path));
}

TEST(CoinMultiplier, AKillPaysTheNewAreaOnce) {
    const TemporaryFolder folder;
    EnableVideos(folder.Path, R"("Trovara_MinimumTotalItemCollectedForNewAreaMultiplier": -1)");
    // Wherever the kill falls, the player has to come back with 100 plus 20 coins. A total of 100
    // would mean a lost reward, and 140 one paid twice.
    KillAfterEachStep({OnHarbour + "cheat Trovara \"Unlock next area\"\nwait 0.1",
                       "wait-for \"Trovara UnlockNextAreaPopup\"", "key Escape\nwait 0.1"},
                      "go-on\nexpect player.coins 120", folder.Path);
}

TEST(AdBoards, FitTheAdAndClickOnlyOnAShortStillPress) {
    // The shape is kept: 3.75 divided by 8 is 0.46875. A square of 2 shrinks to 1, and an ad of 1
    // by 0.5 stays as it is.
    EXPECT_EQ(AmbroAdsDynamicResize({8, 1}), Vec2(3.75f, 0.46875f));
    EXPECT_EQ(AmbroAdsDynamicResize({2, 2}), Vec2(1, 1));
    EXPECT_EQ(AmbroAdsDynamicResize({1, 0.5f}), Vec2(1, 0.5f));

    // The release is back at the starting point, so what counts is how far the press strayed on
    // its way and not where it ended.
    const auto clicks = [](float strays, double seconds) {
        AmbroAdsPressRelease press;
        press.Press({}, 0);
        press.Move({strays, 0});
        return press.Release({}, seconds);
    };
    // A stray of 40 and a time of 0.5 seconds still count as a click. One step more in either is
    // too much.
    EXPECT_TRUE(clicks(40, 0.5));
    EXPECT_FALSE(clicks(41, 0.5));
    EXPECT_FALSE(clicks(0, 0.6));
}

TEST(AdBoards, PopInPayAndGoWithTheAds) {
    const TemporaryFolder folder;
    EnableAllAds(folder.Path, R"("AmbroAds_AmbroAdsEnabled": true, "AmbroAds_AmbroAdsFirstSessionInitialDelay": 0)");
    // The board is absent at first and shows once the ad has come. It stays away on the jumble
    // map, and on the return to the harbour it has to wait for its ad again. Disabling ads removes
    // it within 0.1 seconds.
    EXPECT_TRUE(PlayScript(OnHarbour + R"(
        expect ads.board false
        wait-for-journal "network=ambro"
        wait 1
        expect ads.board true
        tap Board
        wait-for-journal "ads: clicked board"
        open-map jumble
        go-on
        wait 8
        expect ads.board false
        load-map harbour
        expect ads.board false
        wait-for-journal "ads: show board"
        cheat Ads "Disable ads"
        wait 0.1
        expect ads.board false)",
                           folder.Path));
}

TEST(AdBoards, WaitForConsentAndThenAlternate) {
    DevServer server(R"({"answers": {"/v3/open": {"user_country": "DE"}}})");
    EnableAllAds(server.Player, R"("AmbroAds_AmbroAdsEnabled": true, "AmbroAds_IsPopInAnim": false)");
    // Refusing consent does not stop the boards, which start after the answer. The tall board is
    // made to fail by no-fill. Once ads fill again, the horizontal surface and then the vertical
    // one get their turn.
    EXPECT_TRUE(PlayScript(R"(
        tap acceptButton
        tap DenyAll
        go-on
        wait-for-journal "boards: consent false"
        wait-for-journal "boards: started"
        cheat Ads "Spawn tall board"
        wait 1
        ad-network board no-fill
        wait-for-journal "ads: failed board"
        ad-network board fill
        wait-for-journal "boards: horizontal surface"
        wait 30
        expect ads.board true
        wait-for-journal "boards: vertical surface")",
                           server.Player));
}

TEST(Sponsorship, ItsMapKeepsTheProgressAndItsSignsAreCounted) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript("go-on\ntap item any\nwait 1", folder.Path));
    // Written between the two runs, so the find is made on the plain map and read back on the
    // sponsored one.
    WriteFile(folder.Path / "remote.json",
              R"({"AssetReplacementMain_ActiveAssetReplacements": "sunnysip_progressive"})");
    // No item is tapped here, so the one that is found comes from the first run.
    EXPECT_TRUE(PlayScript(R"(
        go-on
        load-map park
        go-on
        expect map.found 1
        wait-for-journal "screen_name=game_sunnysip"
        wait 5
        wait-for-journal "impressions_sponsorship sunnysip_"
        wait-for-journal "impressions_sponsorship_session sunnysip_")",
                           folder.Path));
}

TEST(CrossPromotion, ATapIsAttributedAndOpensTheStore) {
    DevServer server;
    EXPECT_TRUE(PlayScript("go-on", server.Player));
    EXPECT_TRUE(PlayScript(R"(
        go-on
        open "Trovara SettingsScreen"
        wait 2
        drag 540 1500 540 500 0.3
        wait 1
        tap Visit
        wait-for-journal "add_to_wishlist content_type="
        wait-for-journal "market://details?id=com.vantide.")",
                           server.Player));
    // Exactly one click request must have been answered with 200. A second one would count the tap
    // twice.
    EXPECT_EQ(std::ranges::count_if(server.Requests(),
                                    [](const nlohmann::json& request) {
                                        return request["path"].get<std::string>().starts_with("/click/") &&
                                               request["status"] == 200;
                                    }),
              1);
}

TEST(CrossPromotion, TheClickLinkHasTheHighestLevelAndTheAdvertisingId) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    // An assertion, because the lines below need the running game and its services.
    ASSERT_TRUE(game.RunUntilPlaying());
    saved::CompletedCount["park"].Set(1);
    // The ampersand would split the query if it were not escaped, so the link must carry it as
    // %26.
    The<AdService>().AdvertisingId = "1&2";
    const AppInfo& app = The<Device>().App;
    // The slash in the argument has to become %2F, or it would add a step to the path. Identifier
    // and version are read from the running app, so the test holds for any build.
    EXPECT_EQ(BuildAttributedXpromoUrl("a/b"),
              fmt::format("/click/a%2Fb?campaign=xpromo&adgroup={}_{}&creative=1&device_adid=1%262", app.Identifier,
                          app.Version));
}

}  // namespace
