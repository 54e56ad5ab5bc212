// The ways into a premium world, its offers, and the all-maps pass.
#include <fmt/core.h>

#include "game/economy/premium_maps/premium_map_service.h"
#include "testing/play_script.h"

namespace {

// The gifts are off, because they would open before the offers.
constexpr std::string_view NoGifts = R"("DailyBonus_IsEnabled": false, "TrovaraWelcomeBack_IsEnabled": false)";

// Adds NoGifts to the remote config of its tests. SetRemote hides the base method, so members
// passed to it join the gift settings instead of replacing them.
class Premium : public PlayerTest {
protected:
    void SetUp() override { PlayerTest::SetRemote({NoGifts}); }
    void SetRemote(std::string_view members) { PlayerTest::SetRemote({NoGifts, members}); }
    // A sale with version 1 that starts on 2 January 2030 and ends at the given time. With 0 finds
    // needed, no items have to be found first.
    void SetSale(std::string_view end) {
        SetRemote(fmt::format(R"("TrovaraPremiumMaps_PremiumMapsUnlockItemsCollected": 0,
                                 "TrovaraPremiumMaps_PremiumMapsSaleVersion": 1,
                                 "TrovaraPremiumMaps_PremiumMapsSaleStart": "2030-01-02T00:00:00",
                                 "TrovaraPremiumMaps_PremiumMapsSaleEnd": "{}")",
                              end));
    }
};

TEST(PremiumDiscount, IsRoundedToTensWithTiesToEven) {
    struct Case {
        double Full, Offered;
        int Percent;
    };
    // 4 against 3 is 25 percent, or 2.5 tens, and goes to the even 2, so 20; 2 against 1.3 is 35
    // percent, or 3.5 tens, and goes to 4, so 40. A full price of 0 gives 0 instead of a division
    // by zero.
    const Case cases[] = {{4.99, 2.99, 40}, {3.99, 1.99, 50}, {4, 3, 20}, {2, 1.3, 40}, {2, 2, 0}, {0, 1, 0}};
    for (const Case& c : cases)
        EXPECT_EQ(DiscountPercentInTens(c.Full, c.Offered), c.Percent) << c.Offered << " of " << c.Full;
}

TEST_F(Premium, PickupsAndAVideoUnlockTheWorldAndThenEnd) {
    SetRemote(R"("TrovaraPremiumMaps_PremiumMapsUnlockItemsCollected": 2,
                 "TrovaraPremiumMaps_PremiumMapsItemsRequiredToUnlock": 2)");
    // One find leaves the feature off and the second turns it on. The ticket brings the first
    // premium item and the video the second, which completes the 2 required; the pickup timer is
    // then null again.
    EXPECT_TRUE(Play(R"(go-on
load-map harbour
go-on
tap item any
wait 1
expect premium.active false
expect pickups.timer null
tap item any
wait 1
expect premium.active true
cheat Pickups TrySpawnTicket
wait 2
tap pickup
wait 5
expect premium.items 1
tap Watch
wait-for PremiumMapUnlockedPopup
expect premium.method PremiumItems
expect premium.items 2
expect pickups.timer null
wait-for-journal vikings_map_unlock
tap PlayNow
wait 4
expect map.id vikings)"));
}

TEST_F(Premium, AKillAfterTheLastItemKeepsTheWorldAndItsPopup) {
    // The kill after 1.2 seconds comes before the 1.5 seconds that the popup waits, so the next
    // run has to open it. The third run shows that it does not come again.
    ASSERT_TRUE(PlayAndKill("go-on\ngo-home\nload-map park\ncheat PremiumMaps Items 15\nwait 1.2", folder.Path));
    EXPECT_TRUE(Play("wait-for PremiumMapUnlockedPopup\nexpect premium.unlocked true\nexpect premium.items 15"));
    EXPECT_TRUE(Play("wait-for \"Trovara MainMenu\"\nwait 2\nexpect views.open.0 \"Trovara MainMenu\""));
}

TEST_F(Premium, ASaleOpensItsPopupOnceAndSellsTheReducedProduct) {
    SetSale("2030-01-04T00:00:00");
    // The clock is tried before the start and one second after the end, then set inside the sale.
    // The second visit home brings no popup, because version 1 is already stored as shown.
    EXPECT_TRUE(Play(R"(go-on
set-clock 2030-01-01T12:00:00
expect premium.product premium_vikings
set-clock 2030-01-04T00:00:01
expect premium.sale false
set-clock 2030-01-03T00:00:00
go-home
wait-for PremiumMapIapPopup
tap Close
load-map park
go-home
wait 2
expect views.open.0 "Trovara MainMenu"
tap section Premium
tap card vikings
wait-for PremiumMapIapPopup
tap Buy
wait-for PremiumMapUnlockedPopup
expect store.history ["premium_vikings_reduced"]
expect premium.method Iap
expect premium.sale false)"));
}

TEST_F(Premium, AnUnreadableDateMeansNoSale) {
    SetSale("soon");
    // The last argument is part of the error that ReadSpan logs.
    EXPECT_TRUE(Play("go-on\nset-clock 2030-01-03T00:00:00\nexpect premium.sale false", {"cannot be read"}));
}

TEST_F(Premium, TheEndOfContentOfferRunsOnceAndNoClockExtendsIt) {
    // 172800 seconds are two days. Setting the clock back a year does not add to them, and on 5
    // January at 01:00, more than two days after the start, the full product is back.
    EXPECT_TRUE(Play(R"(go-on
set-clock 2030-01-03T00:00:00
cheat Trovara "Complete all classic maps except last"
go-home
wait 2
expect premium.endOfContentSeconds 0
cheat Trovara "Complete next classic map"
wait-for EndOfContentPopup
expect premium.product premium_vikings_reduced
set-clock 2029-01-03T00:00:00
expect premium.endOfContentSeconds 172800
set-clock 2030-01-03T01:00:00
expect premium.product premium_vikings_reduced
set-clock 2030-01-05T01:00:00
expect premium.endOfContentSeconds 0
expect premium.product premium_vikings)"));
    EXPECT_TRUE(Play("wait-for \"Trovara MainMenu\"\nwait 2\nexpect views.open.0 \"Trovara MainMenu\""));
}

TEST_F(Premium, TheAllMapsPassOpensEveryWorldUntilItEnds) {
    SetRemote(R"("Shop_RemoveAdsForXDaysVersion": 3)");
    // The checks close in on the end of the pass: worlds.4 is still unlocked on 7 January at
    // 00:00, and its card is locked again after 00:02 on the 8th.
    EXPECT_TRUE(Play(R"(go-on
go-home
set-clock 2030-01-01T00:00:00
buy no_ads_all_maps
wait 3
go-on
expect home.cards.4.state open
reward AllMapsDays 1
wait 0.1
set-clock 2030-01-07T00:00:00
load-map snow
go-on
expect player.worlds.4.unlocked true
set-clock 2030-01-08T00:02:00
wait-for "Trovara NoAdsPopup"
expect premium.passSeconds 0
tap Close
wait-for "Trovara MainMenu"
expect home.cards.4.state locked)"));
}

TEST_F(Premium, SwitchedOffItShowsNothingAndKeepsTheItems) {
    ASSERT_TRUE(Play("go-on\ngo-home\ncheat PremiumMaps Items 7\nquit"));
    const std::string home = "wait-for \"Trovara MainMenu\"\nexpect premium.items 7\n";
    // 0 finds needed would activate the feature, so the enabled switch alone keeps it off here.
    SetRemote(
        R"("TrovaraPremiumMaps_PremiumMapsUnlockItemsCollected": 0, "TrovaraPremiumMaps_PremiumMapsEnabled": false)");
    EXPECT_TRUE(Play(home + "expect premium.active false\nexpect home.banner \"\""));
    SetRemote(R"("TrovaraPremiumMaps_PremiumMapsUnlockItemsCollected": 0)");
    EXPECT_TRUE(Play(home + "expect premium.active true\nexpect home.banner PremiumMapHomeBanner"));
}

}  // namespace
