// Ads from the game's request to the publisher's server, however the network answers.
#include <nlohmann/json.hpp>

#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "engine/device/journal.h"
#include "engine/script/script_player.h"
#include "services/ads/ad_service.h"
#include "services/ads/banner_room.h"
#include "services/ads/manager/ad_manager.h"
#include "testing/dev_server.h"
#include "testing/play_script.h"
#include "testing/test_ads.h"
#include "testing/test_game.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_queries.h"

namespace {

// For tests that want an interstitial at once and are not about the interval.
const std::string NoInterval = R"("AdFreeSkips": 0)";

// Runs the whole game in a temporary folder and steers it with single script lines. Show starts a
// request without waiting for it, so a test can act while the ad is up and then compare `answers`,
// where a missing or a second answer shows as well as a wrong one.
class Ads : public testing::Test {
protected:
    void Start(const std::string& remote, std::initializer_list<std::string_view> firstLines = {}) {
        // The configuration has to be in the folder before the game is built on it. `firstLines`
        // run before the 5 seconds in which the first ads load, so they can still change what the
        // network offers.
        EnableAllAds(folder.Path, remote);
        game.emplace(folder.Path);
        // The script itself is one long wait; the lines that matter are started one by one in
        // Play.
        script.emplace(game->Runs, ParseScript("wait 100000", "ads"), folder.Path);
        AddAllCommands(*script);
        Play(firstLines);
        Play({"wait 5"});
    }
    void Play(std::initializer_list<std::string_view> lines) {
        // Runs frames until the line is done. A failed assertion leaves Play and skips its
        // remaining lines, but the calling test goes on.
        for (const std::string_view line : lines) ASSERT_TRUE(game->RunUntil(script->Start(line))) << line;
    }

    // Each answer is appended to `answers`.
    Task<> Show(Scope& scope, AdFormat format, Widget button = {}) {
        const AdCallParameters where{"test", "here", ""};
        const bool result = format == AdFormat::Rewarded
                                ? co_await The<AdService>().ShowRewardedVideo(scope, where, button)
                                : co_await The<AdService>().ShowInterstitial(scope, where, button);
        answers.push_back(result);
    }
    static bool IsCovered() { return The<AppPausedService>().IsShowingAd() || The<AppContext>().Has<AsyncLoading>(); }
    static std::ptrdiff_t Count(std::string_view start) {
        // Counts over the journal so far, not since the last call, so expected numbers add up
        // within a test.
        return std::ranges::count_if(The<Journal>().Lines(), [&](const auto& line) { return line.starts_with(start); });
    }

    // The order matters for destruction, which runs backwards: `life` ends the waiting requests
    // while `answers` still exists, and the script goes before the game whose Runs it was given.
    TemporaryFolder folder;
    std::optional<TestGame> game;
    std::optional<ScriptPlayer> script;
    std::vector<bool> answers;
    Scope life{"test"};
};

TEST_F(Ads, TheCallerGetsOneAnswerAndTheCoverGoes) {
    using enum AdFormat;
    // The rows share one game, so their order counts. `Before` prepares the network, and `During`
    // happens one second after the request. The last two rows belong together: the network stops
    // filling, yet the video loaded earlier still plays, and only the next request finds none.
    const struct {
        const char* Name;
        AdFormat Format;
        const char *Before, *During;
        bool Answer, IsPlayerTold;
    } cases[] = {
        {"an interstitial", Interstitial, "wait 0", "key Escape", true, false},
        {"a watched video", Rewarded, "wait 0", "tap Visit", true, false},
        {"a skipped video", Rewarded, "wait 0", "tap Skip", false, false},
        {"a pause", Rewarded, "wait 0", "pause 60", true, false},
        {"a failed interstitial", Interstitial, "ad-network interstitial fails-to-show", "wait 0", false, false},
        {"a failed video", Rewarded, "ad-network rewarded fails-to-show", "wait 0", false, true},
        {"a silent network", Rewarded, "ad-network rewarded silent", "wait 7", false, true},
        {"the last loaded video", Rewarded, "ad-network rewarded no-fill", "wait 0", true, false},
        {"no fill", Rewarded, "wait 0", "wait 0", false, true},
    };
    Start(NoInterval);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.Name);
        answers.clear();
        Play({c.Before});
        Show(life, c.Format).Forget();
        Play({"wait 1", c.During, "wait 3.5"});
        // Comparing the whole vector also proves that there was exactly one answer.
        EXPECT_EQ(answers, std::vector{c.Answer});
        EXPECT_FALSE(IsCovered());
        EXPECT_EQ(IsModalShowed("NoAdsPopup"), c.IsPlayerTold);
        DestroyModal("NoAdsPopup");
    }
    // One row shows an interstitial. Three rows earn a reward: the watched video, the one with a
    // pause and the last loaded one. Skipped and failed videos must not count.
    EXPECT_EQ(The<AdService>().TotalInterstitials(), 1);
    EXPECT_EQ(The<AdService>().TotalRewardedVideos(), 3);
    // Each payment has to give two such analytics lines. The ratio is tested because banners may
    // pay during the test too.
    EXPECT_EQ(Count("analytics: custom_ad_impression"), 2 * Count("ads: paid"));
}

TEST_F(Ads, AnOfflineOrRefusingNetworkHasNoFillUntilItIsBack) {
    // The network is gone before the first ads load, so no video can be left over from the start.
    Start(NoInterval, {"network none"});
    const auto isVideoLoaded = [] { return The<TBAdvertisementManager>().HasLoaded(AdFormat::Rewarded); };
    EXPECT_FALSE(isVideoLoaded());
    // The refusal is set before the connection returns; otherwise the first load after it could
    // succeed.
    Play({"answer ads no", "network carrier", R"(wait-for-journal "ads: failed rewarded")", "wait 5"});
    Show(life, AdFormat::Interstitial).Forget();
    EXPECT_FALSE(IsModalShowed("NoAdsPopup")) << "only a missing video is worth a popup";
    // No frame has run since the request, so this also shows that a refusal is answered at once.
    EXPECT_EQ(answers, std::vector{false});
    EXPECT_FALSE(isVideoLoaded());
    Play({"answer ads yes", R"(wait-for-journal "ads: loaded rewarded")"});
    EXPECT_TRUE(isVideoLoaded());
}

TEST_F(Ads, TheSoundIsResetAfterAnAdOnlyWhereThePlatformNeedsIt) {
    Start(NoInterval);
    // Returns the running total, so the expected 0, 1, 1 mean no reset, one reset and no further
    // one. The wait covers the ad and the short delay before the reset.
    const auto resetsAfterAnAd = [this] {
        Show(life, AdFormat::Interstitial).Forget();
        Play({"wait 4.5"});
        return Count("sound: reset");
    };
    EXPECT_EQ(resetsAfterAnAd(), 0);
    // Can be changed while the game runs, because the platform is looked at anew after each ad.
    The<FendralService>().CurrentPlatform.IsIos = true;
    EXPECT_EQ(resetsAfterAnAd(), 1);
    The<AdService>().IsAudioAdPlaying = true;
    EXPECT_EQ(resetsAfterAnAd(), 1);
}

TEST_F(Ads, ASecondRequestAndRepeatedCallbacksLeaveTheFirstAdAlone) {
    Start(NoInterval);
    const Widget button = The<Interface>().FindById("UI_Target_Home");
    Show(life, AdFormat::Rewarded, button).Forget();
    // Neither request may start an ad or disturb the first: one repeats the format, the other
    // shows that the formats exclude each other.
    Show(life, AdFormat::Rewarded).Forget();
    Show(life, AdFormat::Interstitial).Forget();
    // Both refusals are in before a frame has run, while the first request is still open and has
    // no entry.
    EXPECT_EQ(answers, (std::vector{false, false}));
    Play({"wait 1"});
    // The refused requests came without a button, and the button of the first one has to stay
    // disabled until its ad is over.
    EXPECT_TRUE(IsCovered() && !button.IsEnabled());
    Play({"wait 3"});
    EXPECT_TRUE(button.IsEnabled());

    AdCallbacks& callbacks = The<MediationKit>().On(AdFormat::Rewarded);
    // The ad is over by now. A repeated reward or close must neither pay again nor give another
    // answer.
    callbacks.ReceivedReward.Raise({});
    callbacks.Hidden.Raise({});
    Play({"wait 1"});
    EXPECT_EQ(answers, (std::vector{false, false, true}));
    EXPECT_EQ(The<AdService>().TotalRewardedVideos(), 1);
    // One load before the show and one after it; a third would mean that the repeated close had
    // started another.
    EXPECT_EQ(Count("ads: load rewarded"), 2);
}

TEST_F(Ads, InterstitialsKeepTheirIntervalAndVideosRestartIt) {
    // In the first session the interval of 3 seconds is preceded by a head start of 6, so the
    // first interstitial may come after 9. Start has used up about 5 of them, and the wait below
    // brings the total to about 10.
    Start(R"("fendral_ads_first_interstitial_delay": 9, "fendral_ads_interstitial_display_interval": 3)");
    AdService& ads = The<AdService>();
    EXPECT_FALSE(ads.IsInterstitialAvailable()) << "the first session's delay";
    Play({"wait 5"});
    // The delay is over by now, so the block alone can explain the refusal, as Unblock then
    // confirms.
    ads.Block(this);
    EXPECT_FALSE(ads.IsInterstitialAvailable());
    ads.Unblock(this);
    EXPECT_TRUE(ads.IsInterstitialAvailable());
    Show(life, AdFormat::Rewarded).Forget();
    Play({"wait 5"});
    // Refused although the first delay is long over, because the video has just restarted the
    // interval.
    Show(life, AdFormat::Interstitial).Forget();
    Play({"wait 2"});
    SetAdsDisabledPermanently(true);
    Show(life, AdFormat::Interstitial).Forget();
    EXPECT_EQ(answers, (std::vector{true, false, false}));
    SetAdsDisabledPermanently(false);
    // No frame has run since the refused request above, so the interval was over then too, and
    // only the disabled ads stood in the way.
    Show(life, AdFormat::Interstitial).Forget();
    Play({"wait 4"});
    EXPECT_TRUE(answers.back());
}

TEST_F(Ads, AnInterstitialStandsInForAVideoUnlessTheGuardFindsItTooCheap) {
    // Both multipliers are 1.5, one for a video that is loaded and one for the case without fill,
    // where the guard gives way after 8 seconds.
    Start(R"("fendral_rewarded_replacement_enabled": true, "fendral_rewarded_replacement_ecpm_multiplier": 1.5,
             "fendral_rewarded_replacement_no_fill_enabled": true,
             "fendral_rewarded_replacement_no_fill_ecpm_multiplier": 1.5,
             "fendral_rewarded_replacement_no_fill_timeout_seconds": 8)",
          {"ad-network interstitial fill 16"});
    // Returns the shows of both formats so far, so a pair that stays the same means that nothing
    // was shown. The popup of a refused request is removed before the next one.
    const auto watch = [this] {
        Show(life, AdFormat::Rewarded).Forget();
        Play({"wait 4.5"});
        DestroyModal("NoAdsPopup");
        return std::pair{Count("ads: show interstitial"), Count("ads: show rewarded")};
    };
    using Shows = decltype(watch());
    // The ads worth 16 and 10 are already loaded, so these lines affect the loads after them: the
    // next interstitial brings 15, and once the loaded video is used up there is no other.
    Play({"ad-network interstitial fill 15", "ad-network rewarded no-fill"});
    EXPECT_EQ(watch(), Shows(1, 0)) << "16 is above 1.5 times 10";
    // The comparison is strict: 15 equals 1.5 times 10, so the loaded video plays.
    EXPECT_EQ(watch(), Shows(1, 1)) << "15 is not";
    EXPECT_EQ(watch(), Shows(1, 1)) << "nor does it pass the guard";
    EXPECT_EQ(watch(), Shows(2, 1)) << "the guard has timed out";
    EXPECT_EQ(answers, (std::vector{true, true, false, true}));
    // Both interstitials stood in for videos and were answered with a reward, so they stay out of
    // this count.
    EXPECT_EQ(The<AdService>().TotalInterstitials(), 0);
}

TEST_F(Ads, TheBannerIsVisibleWhileLoadedAndWantedAndTheHudMakesRoom) {
    // The banner must fail first, so that a retry is still to come when ads are disabled.
    Start({}, {"ad-network banner no-fill"});
    Play({"go-on", "wait 1"});
    const Widget name = The<Interface>().FindById("BottomPanelShowButton");
    const float withoutRoom = name.Bounds().Min.Y;
    ASSERT_GE(Count("ads: failed banner"), 1);
    Play({"ad-network banner fill"});
    SetAdsDisabledPermanently(true);
    // Long enough for a retry, which would now be filled; the next line shows that no banner comes
    // of it.
    Play({"wait 5"});
    EXPECT_EQ(Count("ads: show banner"), 0) << "a retry must not bring back what was bought off";
    EXPECT_EQ(name.Bounds().Min.Y, withoutRoom);
    SetAdsDisabledPermanently(false);
    Play({"wait 1"});
    EXPECT_TRUE(The<AdService>().IsBannerVisible());
    EXPECT_EQ(name.Bounds().Min.Y, withoutRoom + BannerRoom::Height);
    SetAdsDisabledPermanently(true);
    // Much shorter than the second between regular refreshes, so the room must go with the
    // purchase itself.
    Play({"wait 0.1"});
    EXPECT_EQ(name.Bounds().Min.Y, withoutRoom);
}

TEST(AppOpenAds, ComeAtLaterStartsAndAfterALongPause) {
    const TemporaryFolder folder;
    // With 0 seconds the age of the installation refuses nothing, which leaves the first start as
    // the reason for the missing ad.
    EnableAllAds(folder.Path, R"("Service_AppOpenAdsEnabled": true, "Service_AppOpenAdsInitialAdFreeSeconds": 0)");
    EXPECT_TRUE(PlayScript("wait 3\npause 60\nwait 1\nexpect ads.showing \"\"", folder.Path));
    // The same folder makes this a later start, which opens with an ad that counts as an
    // interstitial. Afterwards a pause of 10 seconds brings no ad, but one of 30 does.
    EXPECT_TRUE(PlayScript(R"(
        wait-for-journal "ads: closed app-open single"
        wait 1
        expect ads.interstitials 1
        pause 10
        wait 1
        expect ads.showing ""
        pause 30
        wait 1
        expect ads.showing app-open)",
                           folder.Path));
}

TEST(AdServer, AChainRaisesItsFloorsAndReportsEachStep) {
    DevServer server(R"({"answers": {"/v3/open": {"ad_config": {"postbid_interstitial": {
        "enabled": true,
        "adunit_a": {"enabled": true, "order": 1},
        "adunit_b": {"enabled": true, "order": 2, "multiplier": 1.2},
        "adunit_c": {"enabled": true, "order": 3, "multiplier": 1.5,
                     "min_multiplier": 1.1, "max_multiplier": 2, "step_up": 0.1, "step_down": 0.25}}}}}})");
    EnableAllAds(server.Player, NoInterval);
    EXPECT_TRUE(PlayScript(R"(
        ad-network interstitial fill 20 b
        ad-network interstitial fill 26 c
        go-on
        wait-for-journal "ads: load interstitial b floor=12.00"
        wait-for-journal "ads: load interstitial c floor=30.00"
        wait-for-journal "ads: failed interstitial c"
        wait-for-journal "ads: load interstitial c floor=25.00"
        wait-for-journal "ads: loaded interstitial c"
        ad-network interstitial fails-to-show 26 c
        cheat Ads "Show interstitial"
        wait-for-journal "ads: failed interstitial c"
        wait-for-journal "ads: paid interstitial b"
        wait-for-journal "ads: load interstitial b floor=12.00"
        wait-for-publisher
        expect ads.interstitials 1)",
                           server.Player));

    // The records may arrive in any order.
    std::vector<nlohmann::json> events = server.Records("/v3/ad_event");
    // A multiset, because a set would hide an event that was reported twice.
    std::multiset<std::string> reported;
    for (const nlohmann::json& event : events) {
        // The field holds JSON as a string, so it needs a parse of its own.
        const nlohmann::json ilrd = nlohmann::json::parse(event["custom_data"].get<std::string>());
        if (ilrd["adUnitName"] != "postbid_interstitial_adunit_c") continue;
        reported.insert(fmt::format("{} {}", event["type"].get<std::string>(), ilrd["floorECPM"].dump()));
    }
    // The two attempts of c: the floor of 30 was requested and failed, the floor of 25 was
    // requested and loaded. Other events of c are allowed.
    for (const char* expected : {"AdEvent_OnInterstitialRequested 30", "AdEvent_OnInterstitialFailedEvent 30",
                                 "AdEvent_OnInterstitialRequested 25", "AdEvent_OnInterstitialLoadedEvent 25"}) {
        EXPECT_EQ(reported.count(expected), 1u) << expected;
    }

    std::set<std::string> trackers;
    int placementEvents = 0;
    for (const nlohmann::json& event : server.Records("/v3/event")) {
        if (!event["type"].get<std::string>().starts_with("ad_placement_interstitial")) continue;
        ++placementEvents;
        // Source and id are joined to one key, so a difference in either gives a second entry in
        // the set.
        trackers.insert(event["value_string1"].get<std::string>() + event["value_string2"].get<std::string>());
    }
    EXPECT_EQ(placementEvents, 2);
    EXPECT_EQ(trackers.size(), 1u) << "the close carries the source and the id of the show";
}

TEST(AdServer, TiersLoadFromHighToNormalAndTheBestIsShown) {
    // The new player is no buyer but is below level 3, and the third category has no condition,
    // hence "2,3" in the journal. The value "x" is no number, and loading has to work all the
    // same.
    DevServer server(R"({"answers": {"/v3/open": {
        "ad_config": {"bidfloor_enabled": true, "bidfloor_rw_enabled": true,
                      "parameters": [{"key": "retry_periods", "value": "x"}]},
        "segment_config": {"segments": [{"name": "all", "segmentId": 7, "categories": [
            {"categoryId": 1, "condition": "isBuyer"}, {"categoryId": 2, "condition": "level < 3"}, {"categoryId": 3}]}]}}}})");
    // High gets no fill, while mid and normal both load, so the show has to pick mid. The next
    // round starts at high again, although high failed before.
    EXPECT_TRUE(PlayScript(R"(
        ad-network rewarded no-fill high
        go-on
        wait-for-journal "mediation: segment 7 2,3"
        wait-for-journal "ads: failed rewarded high"
        wait-for-journal "ads: loaded rewarded mid"
        wait-for-journal "ads: loaded rewarded normal"
        cheat Ads "Show rewarded video"
        wait-for-journal "ads: closed rewarded mid"
        wait-for-journal "ads: load rewarded high"
        cheat Ads "Check rules"
        wait-for-journal "ad rules: interstitial AdFreePeriod, banner AdFreePeriod")",
                           server.Player));
}

TEST_F(Ads, RevenueIsForwardedAtTheThresholdAndThenAtItsPercentage) {
    // The banner gets no fill, so no payment of its own can disturb the sums.
    Start(R"("rev_fw_threshold": 1, "rev_fw_frequency_percentage": 50)", {"ad-network banner no-fill"});
    std::vector<std::ptrdiff_t> forwarded;
    for (const double revenue : {0.75, 0.25, 0.25, 0.25}) {
        AdInfo ad;
        ad.Revenue = revenue;
        The<MediationKit>().On(AdFormat::Banner).RevenuePaid.Raise(ad);
        Play({"wait 0.1"});
        forwarded.push_back(Count("social: purchase"));
    }
    // 0.75 is below the threshold, and 0.75 + 0.25 = 1 reaches it. From then on half of it is
    // enough: 0.25 is too little, 0.25 + 0.25 = 0.5 is forwarded. These amounts are exact in
    // binary, so the sums meet the limits without rounding.
    EXPECT_EQ(forwarded, (std::vector<std::ptrdiff_t>{0, 1, 1, 2}));
}

}  // namespace
