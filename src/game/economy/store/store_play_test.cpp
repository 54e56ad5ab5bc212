// The store, played by taps.
#include <gtest/gtest.h>

#include <algorithm>

#include "base/core/enums.h"
#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "game/economy/store/store_content.h"
#include "game/economy/store/store_service.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "testing/play_script.h"
#include "testing/test_game.h"

namespace {

// Each call gets its own temporary folder, so no save or setting passes from one test to the next.
// The folder lives until the function returns, which is after the whole script has run.
testing::AssertionResult Play(const std::string& script, const std::string& remoteValues = "{}") {
    const TemporaryFolder folder;
    // The remote values must be on disk before PlayScript starts the game in that folder.
    WriteFile(folder.Path / "remote.json", remoteValues);
    return PlayScript("go-on\n" + script, folder.Path);
}

// The sums prove what was paid. The first purchase takes 240 of 500 coins, and a second one from
// the double tap would leave 20 instead of 260. The first tap on $0.99 only brings the upsell;
// after Escape the same tap buys, because the day's count is already 1, and 60 coins become 360.
// On the next device day the count starts anew, so the upsell returns, and its $2.99 product adds
// 1000.
TEST(Store, SellsForCoinsAndForMoneyAndUpsellsOnceADay) {
    EXPECT_TRUE(Play(R"(
cheat Currency.Coins "Coins balance" 500
tap OpenStore
wait-for StorePopup
expect store.listed.0 explorer_chest
tap Buy
tap Buy  # a double tap buys once
expect player.coins 260
cheat Currency.Coins "Coins balance" 60
expect player.consumables.Compass 3

tap "$0.99"
wait-for UpsellShopPopup
expect store.upsellsToday 1
key Escape
wait-for StorePopup
tap "$0.99"
wait-for StorePurchaseSuccessPopup
expect player.coins 360
tap ContinueButton
wait-for "Trovara GameUi"

set-clock 2031-01-02T08:00:00
tap OpenStore
tap "$0.99"
wait-for UpsellShopPopup
tap "$2.99"
wait-for StorePurchaseSuccessPopup
tap ContinueButton
wait-for "Trovara GameUi"
expect player.coins 1360
)"));
}

// The limit of 2 videos comes from the remote values below. The gift and each watched video add 25
// coins: 125 after the gift, 175 after two videos, 225 after one more video and gift. A skipped
// video changes neither the count nor the coins. Twelve hours after the first claim the wait still
// holds, and 25 hours after it is over.
TEST(Store, FreeCoinsCountOnlyWatchedVideosAndResetOnce) {
    EXPECT_TRUE(Play(R"(
set-clock 2031-01-02T08:00:00
open StorePopup
tap ClaimButton
expect player.coins 125
expect store.freeCoins.giftReady false
wait-for-journal "ads: loaded rewarded"
tap RvClaimButton
wait 5
expect store.freeCoins.watched 1
tap RvClaimButton
wait 10
expect player.coins 175
expect store.freeCoins.canWatch false

# Another look at the store does not begin the wait anew.
set-clock 2031-01-02T20:00:00
close StorePopup
wait 1
open StorePopup
wait-for StorePopup
expect store.freeCoins.canWatch false

set-clock 2031-01-03T09:00:00
wait 1
expect store.freeCoins.watched 0
tap RvClaimButton
wait 10
close StorePopup
wait 1
open StorePopup
wait-for StorePopup
expect store.freeCoins.watched 1
tap ClaimButton
expect player.coins 225
tap RvClaimButton
tap Skip
wait 2
expect store.freeCoins.watched 1
expect player.coins 225

# The clock was four years ahead. Both waits begin again once it is right.
tap RvClaimButton
wait 10
set-clock 2027-01-02T08:00:00
wait 2
expect store.freeCoins.canWatch false
expect store.freeCoins.giftReady false
set-clock 2027-01-03T09:00:00
wait 2
expect store.freeCoins.canWatch true
expect store.freeCoins.giftReady true
)",
                     R"({"Shop_StoreContentVersion": 3, "Shop_MaxAmountOfAvailableFreeCoinsRvWatch": 2,
                         "fendral_rewarded_enabled": true})"));
}

// Buying no_ads must take its card out of the list, so the first entry changes from no_ads to
// explorer_chest.
TEST(Store, TheTabDropsWhatWasBoughtAndThePopupNeedsTheInternet) {
    EXPECT_TRUE(Play(R"(
network none
open StorePopup
wait-for NoInternetPopup
key Escape
wait-for "Trovara GameUi"
network local
go-home
tap Store
wait 1
expect store.listed.0 no_ads
buy no_ads
wait 3
go-on
expect store.listed.0 explorer_chest
)",
                     R"({"Shop_StoreContentVersion": 2})"));
}

TEST(Store, TheBoosterShopOffersAVideoOnlyIfNothingWasBought) {
    EXPECT_TRUE(Play(R"(
open-shop Hourglass
wait-for BoosterShopPopupView
tap "$2.49"
wait-for StorePurchaseSuccessPopup
tap ContinueButton
wait-for "Trovara GameUi"
expect player.consumables.Hourglass 17

open-shop Hourglass
tap SeeMore
wait 1
expect store.listed.0 no_ads
key Escape
wait-for ShopRewardedPopup
tap AdButton
wait-for StorePurchaseSuccessPopup
expect player.consumables.Hourglass 18
)",
                     R"({"Trovara_IsCurrencyEnabled": false, "Trovara_BoosterShopVersion": 9})"));
}

// The history check ties the $6.99 price to no_ads_bundle, the offer that the experiment version
// selects.
TEST(Store, TheBoosterShopPaysAVideoAndSellsTheCurrentNoAdsOffer) {
    EXPECT_TRUE(Play(R"(
open-shop Hourglass
tap RvButton
wait 2
expect player.consumables.Hourglass 3
tap "Show Offer"
tap "$6.99"
wait-for StorePurchaseSuccessPopup
expect store.history ["no_ads_bundle"]
)",
                     R"({"Trovara_IsCurrencyEnabled": false, "Shop_RVInShopEnabled": true,
                         "Shop_NoAdsBundleExperimentVersion": 1})"));
}

// The wait of 3 seconds leaves room for StoreView::ScrollToSection, which pauses for 0.5 s and
// then scrolls for 0.8 s.
TEST(Store, AnEmptyBoosterScrollsToItsSection) {
    // Only the scroll brings the magnifier's price into reach.
    EXPECT_TRUE(Play(R"(
offer-booster MagnifyingGlass coins
wait 3
tap "100"
expect player.consumables.MagnifyingGlass 6
)",
                     R"({"Shop_ShouldShowShopPageWhenOutOfBooster": true})"));
}

TEST(Store, EachPackOfABoosterHoldsThatBooster) {
    using enum BoosterProductType;
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    game.RunUntilPlaying();
    for (const ConsumableType booster : GetBoosterTypes()) {
        for (const BoosterProductType pack : {Currency, Small, Big, RV}) {
            const ProductData& sold = *ProductOf(*FindBooster(booster), pack);
            // Only the first reward is compared. Names are compared instead of enum values so that
            // a failure prints readable text, with the product's id beside it.
            EXPECT_EQ(NameOf(sold.Rewards.at(0).RewardData->Type()), NameOf(booster)) << sold.Id;
        }
    }
}

TEST(Store, OrdersTheFlatListAndFollowsTheSeason) {
    using namespace StoreService;
    const TemporaryFolder folder;
    // Version -4 lies outside the list of layouts, so GetStoreContentData falls back to the first
    // one. The bundle experiment has to be on, or AddNoAdsBundleAfterNoAdsProduct would return its
    // list unchanged.
    WriteFile(folder.Path / "remote.json",
              R"({"Shop_NoAdsBundleExperimentVersion": 1, "Shop_StoreContentVersion": -4})");
    TestGame game(folder.Path);
    game.RunUntilPlaying();
    const Products all = GetAllProducts();
    // The result is dereferenced unchecked, so each id must belong to an enabled product of the
    // shop's list.
    const auto of = [&](const char* id) { return *std::ranges::find(all, id, &ProductData::Id); };
    const ProductData *coins = of("coins_300"), *chest = of("explorer_chest"), *forGood = of("no_ads"),
                      *forDays = of("no_ads_7_days"), *bundle = of("no_ads_bundle"), *tickets = of("spring_tickets_5");

    EXPECT_EQ(GetAllProductsWithNoAdsFirstOnList({coins, forGood, chest, forDays}),
              (Products{forDays, forGood, coins, chest}));
    EXPECT_EQ(GetProductsWithSeasonalEventsPackagesAtTop({coins, tickets, chest}), (Products{tickets, coins, chest}));
    EXPECT_EQ(AddNoAdsBundleAfterNoAdsProduct({bundle, forGood, coins}), (Products{forGood, bundle, coins}));
    // With no other product that removes ads, the bundle goes to the very front.
    EXPECT_EQ(AddNoAdsBundleAfterNoAdsProduct({coins, bundle}), (Products{bundle, coins}));

    EXPECT_EQ(CurrentListing().front().Product, chest);
    // The cast to a reference throws if the tickets have another kind of display condition, which
    // fails the test at this point.
    const auto& spring =
        dynamic_cast<const TimeLimitedEventVariantsDataDisplayConditionData&>(*tickets->DisplayConditionData);
    // Putting the tickets' own variant on sale by hand meets their display condition, so they take
    // the first place from the chest.
    Game().Replace(SeasonsOnSale{.Events = {}, .Variants = {spring.VariantsData.Get()}, .ActiveSeasonalEventId = {}});
    EXPECT_EQ(CurrentListing().front().Product, tickets);
}

}  // namespace
