// The offers for a booster, the chests and the announcements, played by taps.
#include <gtest/gtest.h>

#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "testing/play_script.h"
#include "testing/test_ads.h"

// Buying the Lantern leaves 10 coins. The Hourglass costs more than that, so Buy changes nothing,
// and the claim then adds 25 to make 35. The last purchase leaves the coins at 35, since it is not
// paid with them.
TEST(BoosterOffers, SellForCoinsAndThenOfferVideos) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(R"(
go-on
offer-booster Lantern coins
wait-for BoosterCurrencyOfferPopupView
tap Buy
expect player.coins 10
expect player.consumables.Lantern 1
wait 2
tap ContinueButton
wait 1

offer-booster Hourglass coins
wait-for BoosterOutOfCurrencyPopupView
tap Buy
expect player.coins 10
tap Claim
wait 8
expect player.coins 35
tap BuyButton
wait-for StorePurchaseSuccessPopup
expect player.consumables.MagnifyingGlass 4
expect player.coins 35
)",
                           folder.Path));
}

// The first script refuses the video and must leave the 2 Hourglasses as they are. The second runs
// in the same folder and leaves the map while the video runs. The reward must still arrive and
// make 3, although the popup has closed.
TEST(BoosterOffers, AVideoPaysOnceAndOnlyIfItWasWatched) {
    const TemporaryFolder folder;
    EnableVideos(folder.Path);
    EXPECT_TRUE(PlayScript(R"(
answer ads no
go-on
offer-booster Hourglass video
wait-for GetFreeBoosterPopup
tap Buy
wait 8
expect player.consumables.Hourglass 2
)",
                           folder.Path));
    EXPECT_TRUE(PlayScript(R"(
go-on
offer-booster Hourglass video
wait-for GetFreeBoosterPopup
wait-for-journal "ads: loaded rewarded"
tap Buy
go-home
wait-for StorePurchaseSuccessPopup
wait 2
expect player.consumables.Hourglass 3
)",
                           folder.Path))
        << "the popup closed with its map while the video ran";
}

// Escape follows the double claim, and must not add the single claim that closing makes while the
// chest still waits to be claimed.
TEST(Chests, TheDoubleClaimPaysTwiceTheAmountOnce) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(R"(
go-on
open-chest MapComplete double Gold
wait 2
tap DoubleClaim
wait 1
key Escape
wait 8
expect player.coins 300
)",
                           folder.Path));
}

TEST(BoosterOffers, ARewardFollowsItsRemoteAmount) {
    const TemporaryFolder folder;
    // The player starts with 0 coins, so the balance of 7 is the remote amount alone. Videos are
    // not enabled here, so the claim counts towards the store's limit of 1 and uses it up.
    WriteFile(
        folder.Path / "remote.json",
        R"({"Trovara_FreeRvCurrencyAmount": 7, "Shop_InitialCoinsAmount": 0, "Shop_CloseCurrencyBoosterPopupAfterRv": true,
            "Shop_MaxAmountOfAvailableFreeCoinsRvWatch": 1})");
    EXPECT_TRUE(PlayScript(R"(
go-on
offer-booster Hourglass coins
wait-for BoosterOutOfCurrencyPopupView
tap Claim
wait-for StorePurchaseSuccessPopup
tap ContinueButton
wait-for "Trovara GameUi"
expect player.coins 7
expect store.freeCoins.canWatch false
)",
                           folder.Path));
}

// Their limit is that of the store, as the test above shows.
TEST(BoosterOffers, CoinsForAVideoHaveNoLimitWhereTheVideoIsShown) {
    const TemporaryFolder folder;
    // With videos enabled the popup does not share the store's limit. Two claims of 25 make 50 in
    // spite of the limit of 1, and the store's count stays at 0.
    EnableVideos(folder.Path, R"("Shop_InitialCoinsAmount": 0, "Shop_MaxAmountOfAvailableFreeCoinsRvWatch": 1)");
    const std::string watch = R"(
wait-for-journal "ads: loaded rewarded"
tap Claim
wait 8
)";
    EXPECT_TRUE(PlayScript("go-on\noffer-booster Hourglass coins\n" + watch + watch + R"(
expect player.coins 50
expect store.freeCoins.watched 0
)",
                           folder.Path));
}

TEST(Announcements, TheChallengesLeadHomeWhereNoBoosterIsAnnounced) {
    const TemporaryFolder folder;
    // The button of the first popup leads to the main menu. The second popup is then asked for at
    // home, and a second later the menu must still be the first open view.
    EXPECT_TRUE(PlayScript(R"(
go-on
open ChallengesUnlockedPopup
tap PlayButton
wait-for "Trovara MainMenu"
open LanternUnlockedPopup
wait 1
expect views.open.0 "Trovara MainMenu"
)",
                           folder.Path));
}

TEST(BoosterOffers, TheNextAreasGiftIsPaidAndShown) {
    const TemporaryFolder folder;
    // The gift is 4 and the player already has 3, which makes 7. The probability of 0 keeps the
    // Hourglass from being chosen instead, so the result does not depend on chance.
    WriteFile(folder.Path / "remote.json", R"({"Trovara_UnlockNextAreaPopupRewardEnabled": true,
        "Trovara_UnlockNextAreaPopupRewardBoosterAmount": 4, "Trovara_UnlockNextAreaPopupRewardHourglassProbability": 0})");
    EXPECT_TRUE(PlayScript(R"(
go-on
cheat Trovara "Unlock next area"
wait-for "Trovara UnlockNextAreaPopup"
tap Claim
wait-for StorePurchaseSuccessPopup
expect player.consumables.MagnifyingGlass 7
tap ContinueButton
wait-for "Trovara GameUi"
)",
                           folder.Path));
}
