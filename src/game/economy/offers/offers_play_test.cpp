// Each offer starts, counts down, survives a restart and ends; and the no-ads offers in their three forms.
#include <fmt/core.h>

#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "engine/store/store.h"
#include "testing/play_script.h"
#include "testing/test_ads.h"

namespace {

// Begins and ends with a line break, so it can follow a command that has none, as in "load-map
// park" + WatchAd, and another command can be appended directly.
const std::string WatchAd = R"(
    wait 2  # until the video has loaded
    offer-booster MagnifyingGlass video
    tap GetFreeBoosterPopup/Buy
    tap StorePurchaseSuccessPopup/ContinueButton
    wait 4
)";

// A player who is past the first tutorial, in the time zone of the parameter.
class Offers : public testing::TestWithParam<int> {
protected:
    // The doubled braces come out as single ones, so `members` is only the inside of the JSON
    // object.
    void SetRemote(std::string_view members) { WriteFile(folder.Path / "remote.json", fmt::format("{{{}}}", members)); }
    // Writes straight into the save, so it belongs between two runs; the temporary Store is gone
    // at the end of the statement.
    void FinishCompassTutorial() { Store(folder.Path).SetInt("Game.Trovara.Compass.TutorialComplete", 1); }

    // Each run starts at the same time, unless `clock` sets another before the game has loaded.
    testing::AssertionResult Play(std::string_view script, std::string_view clock = "2027-03-01T12:00:00") {
        // Only the first run of a test plays through the opening and collects the ten items. Later
        // runs find that progress in the folder and wait for the main menu.
        const std::string start = isNewPlayer ? "go-on\ncheat Trovara \"Collect 10 items\"\nwait 3\ngo-on\ngo-home\n"
                                              : "wait-for \"Trovara MainMenu\"\n";
        isNewPlayer = false;
        // The zone and the clock come before the opening commands, so that whatever the run starts
        // already has the time of the test.
        return PlayScript(fmt::format("time-zone {}\nset-clock {}\n{}{}", GetParam(), clock, start, script),
                          folder.Path);
    }

    // All runs of one test share the folder, which makes each further Play a restart with the same
    // save. The next test gets a new fixture and so an empty folder.
    const TemporaryFolder folder;
    bool isNewPlayer = true;
};
// A suite of its own, so that tests about dates run in two zones on either side of UTC, while the
// rest run once at offset 0.
class TimedOffers : public Offers {};
INSTANTIATE_TEST_SUITE_P(Zones, TimedOffers, testing::Values(12, -8));
INSTANTIATE_TEST_SUITE_P(Utc, Offers, testing::Values(0));

// The first run lacks the tutorial flag and so must report Unavailable; with the flag written, the
// next run makes the offer available at 12:00 on 1 March.
TEST_P(TimedOffers, TheStarterPackRemindsDailyAndEndsAfterTwoDays) {
    ASSERT_TRUE(Play("expect offers.starterPack.state Unavailable"));
    FinishCompassTutorial();
    EXPECT_TRUE(Play(R"(
        expect offers.starterPack.state Available
        load-map park
        wait-for StarterPackOfferPopup
        go-on
        expect offers.buttons 1
        go-home
        load-map park
        wait 4
        expect views.open.0 "Trovara GameUi"
    )"));
    // Loads two minutes before the 48 hours are over and moves the clock to one minute after, with
    // the popup open. The popup has to close by itself and the button has to go.
    EXPECT_TRUE(Play(R"(
        load-map park
        wait-for StarterPackOfferPopup
        set-clock 2027-03-03T12:01:00
        wait 2
        expect views.open.0 "Trovara GameUi"
        expect offers.starterPack {"secondsLeft":0,"state":"Expired"}
        expect offers.buttons 0
    )",
                     "2027-03-03T11:58:00"));
}

// The triggers 1, 2 and 9 are the counts at which successive runs of the offer start, so the
// reported trigger shows how many runs have ended.
TEST_P(TimedOffers, StarterMovesOnOnceForEachRunThatEnds) {
    SetRemote(R"("Trovara_StarterSpecialOfferEnableAfterXItemsCollected": 11,
                 "Trovara_StarterSpecialOfferItemsTriggers": "{\"Triggers\": [1, 2, 9]}")");
    EXPECT_TRUE(Play(R"(
        load-map park
        tap item any
        wait-for "Trovara ExpirableSpecialOfferPopup"
        go-on
        expect offers.buttons 1
    )"));
    // At 11:00 the first run is 23 hours old and still going; at 12:05 it is over and the trigger
    // moves from 1 to 2. One find is already counted, so the next one makes 2 and starts the
    // second run. Its popup must not open on the duel, but waits for the next ordinary map.
    EXPECT_TRUE(Play(R"(
        expect offers.expirable.Starter.running true
        set-clock 2027-03-02T12:05:00
        wait 1
        expect offers.expirable.Starter {"bought":false,"counted":1,"running":false,"secondsLeft":0,"trigger":2}
        load-map park
        tap item any
        wait 1
        expect offers.expirable.Starter.running true
        open-map duel-1  # rivals would go on while the offer covers the map
        wait 6
        expect views.open.0 "Trovara GameUi"
        load-map park
        wait-for "Trovara ExpirableSpecialOfferPopup"
    )",
                     "2027-03-02T11:00:00"));
    // The first restart finds the second run over and moves on to 9. The second one must still see
    // 9, which shows that an ended run is counted only once.
    for (int restart = 0; restart < 2; ++restart) {
        EXPECT_TRUE(Play("expect offers.expirable.Starter.trigger 9\nexpect offers.expirable.Pro.trigger 30",
                         "2027-03-09T12:00:00"));
    }
}

// The date has the day first, so the offer starts on 1 March, the day on which the runs take
// place.
TEST_P(TimedOffers, BlackFridayEndsAtLocalMidnight) {
    SetRemote(R"("TrovaraTimeLimitedOffer_BlackFridayStartDate": "01/03/2027",
                 "TrovaraTimeLimitedOffer_BlackFridayCollectedItemCount": 11)");
    EXPECT_TRUE(Play("load-map park\ntap item any\nwait-for TimeLimitedOfferPopup"));
    // The format {:+03} writes the zone as +12 or -08, which makes the clock 23:59:50 local time
    // in both. After 5 seconds it is 23:59:55 and the offer runs; 7 seconds later it is 00:00:02
    // and it has ended.
    EXPECT_TRUE(Play(fmt::format(R"(
        load-map park
        load-map park
        expect offers.buttons 1
        set-clock 2027-03-04T23:59:50{:+03}:00
        wait 5
        expect offers.timeLimited.black_friday.running true
        wait 7
        expect offers.timeLimited.black_friday.running false
        tap item any
        wait 1
        expect offers.buttons 0
    )",
                                 GetParam())));
}

// The purchase is made on 1 March at 12:00 and lasts seven days, so the later runs lie just around
// 8 March at 12:00 and on the day after.
TEST_P(TimedOffers, AdsReturnAfterAPeriod) {
    EnableAllAds(folder.Path, R"("Shop_RemoveAdsForXDaysVersion": 1)");
    EXPECT_TRUE(Play(R"(
        tap BuyNoAds
        tap "$1.99"
        wait-for StorePurchaseSuccessPopup
        expect store.noAds.active true
    )"));
    EXPECT_TRUE(Play(R"(
        wait 5  # until a banner would come
        expect store.noAds.active true
        expect ads.banner false
        set-clock 2027-03-08T12:05:00
        wait 1
        expect store.noAds {"active":false,"permanent":false,"secondsLeft":0}
        expect offers.starterPack.state Unavailable
        expect ads.banner true
    )",
                     "2027-03-08T11:55:00"));
    // With the period over, a watched ad again leads to the popup that sells the removal of ads.
    EXPECT_TRUE(Play("load-map park" + WatchAd + "wait-for \"Trovara NoAdsPopup\"", "2027-03-09T12:00:00"));
}

// The first purchase ends Starter but is not yet enough for Pro, so the find after it starts
// nothing. After the second purchase a find reaches the trigger of 1 and Pro opens.
TEST_P(Offers, ProIsForThoseWhoHavePaidEnoughAndEndsStarter) {
    SetRemote(R"("Trovara_ProSpecialOfferEnableAfterXItemsCollected": 0,
                 "Trovara_ProSpecialOfferEnableAfterXMapsCompleted": 0,
                 "Trovara_ProSpecialOfferItemsTriggers": "{\"Triggers\": [1]}")");
    EXPECT_TRUE(Play(R"(
        load-map park
        cheat "Special Offers" StartStarterExpirableOffer
        buy coins_1000
        wait 4
        go-on
        expect offers.expirable.Starter.running false
        tap item any
        wait 1
        expect offers.expirable.Pro.running false
        buy coins_1000
        wait 4
        go-on
        tap item any
        wait-for "Trovara ExpirableSpecialOfferPopup"
        tap "$9.99"
        wait-for StorePurchaseSuccessPopup
        expect offers.expirable.Pro {"bought":true,"counted":1,"running":false,"secondsLeft":0,"trigger":1}
    )"));
    EXPECT_TRUE(Play("expect offers.expirable.Pro.running false"));
}

// Help comes after 3 idle seconds and the almost-there offer after 8. Waiting 10 seconds on the
// first popup therefore passes the second limit, and the second popup may open only once the first
// is closed. The last find and its 12 seconds bring nothing, as world 0 is already in seenOn.
TEST_P(Offers, AStuckPlayerIsOfferedHelpOnceAndNeverOverAnotherPopup) {
    SetRemote(R"("HelperCurrencyOffers_EnableAfterCollectedCount": 0, "HelperCurrencyOffers_UserStuckAppearSeconds": 3,
                 "HelperCurrencyOffers_DiscountedCurrencyCost": 70,
                 "Trovara_AlmostThereSpecialOfferEnableAfterXIdleSeconds": 8,
                 "Trovara_AlmostThereSpecialOfferEnableAfterXItemsLeftToCompleteMap": 99)");
    EXPECT_TRUE(Play(R"(
        load-map park
        cheat Boosters "Reset all boosters"
        tap item any
        wait-for HelperCurrencyOffersPopup
        wait 10
        expect views.open.0 HelperCurrencyOffersPopup
        go-on
        wait-for "Trovara AlmostThereSpecialOfferPopup"
        expect offers.almostThere {"nextProduct":"almost_there_compasses","seenOn":[0]}
        key Escape
        wait-for GetFreeBoosterPopup
        key Escape
        tap item any
        wait 12
        expect views.open.0 "Trovara GameUi"
    )"));
    EXPECT_TRUE(Play("load-map park\nwait 8\nexpect views.open.0 \"Trovara GameUi\""));
    // Sets back the record of the last session with this popup, since the run before has just
    // shown that it does not return by itself. The purchase then costs the discounted 70 and
    // leaves 30 coins.
    Store(folder.Path).SetInt("HelperCurrencyOffers_LastSessionSeen", 0);
    EXPECT_TRUE(Play(R"(
        load-map park
        tap HelperCurrencyOffersPopup/Buy
        wait 1
        expect player.coins 30
        expect player.consumables.Hourglass 1
    )"));
}

// The limit is two ads: the first brings no popup, the second does, and a third after closing it
// does not bring it back.
TEST_P(Offers, TheNoAdsPopupOpensOnceAfterEnoughAds) {
    EnableAllAds(
        folder.Path,
        R"("Trovara_NoAdsPopupShowAfterXItemsCollected": 10, "Trovara_NoAdsPopupShowAfterXInterstitialsShown": 2)");
    const std::string noPopup = WatchAd + "expect views.open.0 \"Trovara GameUi\"";
    EXPECT_TRUE(Play("load-map park" + noPopup + WatchAd + "wait-for \"Trovara NoAdsPopup\"\ngo-on" + noPopup));
}

// The first purchase stays unanswered and its loading screen is cancelled; then another one is
// made. Both must end up in the history, and the coins must be paid although the player no longer
// waits for them.
TEST_P(Offers, TheBundlePaysAlsoAfterAnotherNoAdsPurchase) {
    SetRemote(R"("Shop_NoAdsBundleExperimentVersion": 3)");
    EXPECT_TRUE(Play(R"(
        answer store later
        tap BuyNoAds
        tap "$6.99"
        tap AsyncLoading/Cancel
        answer store yes
        tap "$4.99"
        wait 5
        expect store.history ["no_ads","no_ads_bundle"]
        expect player.coins 690
    )"));
}

}  // namespace
