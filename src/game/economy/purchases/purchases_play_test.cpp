// Nobody pays twice, and nothing that was paid for is lost, whatever the store answers and whenever the game is killed.
#include <sys/resource.h>

#include <fmt/core.h>
#include <csignal>

#include "base/files/temporary_folder.h"
#include "engine/store/store.h"
#include "testing/play_script.h"

namespace {

// One product with what a script must find after it was paid for and after it was not. A new game
// starts with 100 coins, so the expected balances include them: the explorer chest's 2000 coins
// make 2100.
struct Goods {
    const char* Id;
    float Price;
    const char *WhenPaid, *WhenNotPaid;  // lines of a script
};
const Goods AllGoods[] = {
    {"explorer_chest", 4.99f, "expect player.coins 2100\nexpect player.consumables.Compass 5",
     "expect player.coins 100"},
    {"no_ads", 4.99f, "expect store.noAds.permanent true", "expect store.noAds.active false"},
    {"no_ads_7_days", 1.99f, "expect store.noAds.active true\nexpect store.noAds.permanent false",
     "expect store.noAds.active false"},
    {"no_ads_bundle", 6.99f, "expect store.noAds.permanent true\nexpect player.coins 600",
     "expect store.noAds.active false\nexpect player.coins 100"},
    {"starter_pack", 5.99f, "expect store.noAds.permanent true\nexpect player.consumables.Compass 3",
     "expect store.noAds.active false\nexpect player.coins 100"},
    {"pro_offer", 9.99f, "expect offers.expirable.Pro.bought true\nexpect player.coins 5100",
     "expect offers.expirable.Pro.bought false\nexpect player.coins 100"},
    {"map_harbour", 2.99f, "expect player.worlds.1.unlocked true", "expect player.worlds.1.unlocked false"},
};

// One way a purchase can go. Answer is what the script tells the test store to reply, KillAt is a
// point known to the command kill-at, and IsPaid chooses which expectations of the goods must hold
// after the restart.
struct Course {
    const char *Answer, *KillAt;  // without a point, the game is killed two seconds after the request
    bool IsPaid;
};
// The refused and failed courses name no point, because they never come to a payment or a grant.
// Purchase picks products by an index into this table, so it must stay at least as long as
// AllGoods for each product to have its turn.
const Course AllCourses[] = {
    {"yes", "paid", true},   {"yes", "granted", true},   {"yes", "saved", true},   {"yes", nullptr, true},
    {"later", "paid", true}, {"later", "granted", true}, {"later", "saved", true}, {"later", nullptr, true},
    {"no", nullptr, false},  {"fail", nullptr, false},
};

// Makes writes to files fail as on a full disk. The signal has to be ignored first, because by
// default SIGXFSZ ends a process that writes beyond the limit; ignored, it leaves the write to
// fail with an error that the game must handle.
void FillDisk() {
    ::signal(SIGXFSZ, SIG_IGN);
    // Zeroes the soft and the hard limit alike, so a process without privileges cannot raise it
    // again.
    const rlimit nothing{};
    ::setrlimit(RLIMIT_FSIZE, &nothing);
}

// The game and its publisher each keep a sum of their own.
void ExpectPurchaseRevenue(const std::filesystem::path& data, float expected) {
    Store store(data);
    EXPECT_FLOAT_EQ(store.GetFloat("Fendral.Iap.Ltv"), expected);
    EXPECT_FLOAT_EQ(store.GetFloat("LtvManageriap_ltv_storage_key"), expected);
}

// Buys in a first run that ends in a kill, and then starts the game again on the same folder. The
// later runs buy nothing: whatever they find was saved before the kill or completed from the
// store's transaction. A second grant would show in the coins, as 4100 instead of 2100 for the
// explorer chest.
void BuyAndRestart(const Goods& goods, const Course& course, int restarts) {
    SCOPED_TRACE(fmt::format("{}, {}, killed at {}", goods.Id, course.Answer, course.KillAt ? course.KillAt : "rest"));
    const TemporaryFolder folder;
    // The store's answer is set before the purchase that it is meant for, and the purchase waits
    // until the store is connected.
    const std::string purchase =
        fmt::format("wait-for-journal \"Store: connected\"\nanswer store {}\nbuy {}\n", course.Answer, goods.Id);
    // The command buy does not wait for its purchase, so the kill can still be armed after it. The
    // 15 seconds leave a late payment time to reach the point.
    const std::string end = course.KillAt ? fmt::format("kill-at {}\nwait 15", course.KillAt) : "wait 2\nkill";
    // Without the kill the restarts would prove nothing, so a failure here leaves the function.
    ASSERT_TRUE(PlayUntilKilled("go-on\n" + purchase + end, folder.Path));

    // A paid course must end with one entry in the history and a finished transaction, even if the
    // kill came before the grant. An unpaid one must leave neither.
    const std::string expected =
        course.IsPaid ? fmt::format(
                            "expect store.history [\"{}\"]\n"
                            "expect store.transactions.0.state finished\n{}",
                            goods.Id, goods.WhenPaid)
                      : fmt::format("expect store.history []\nexpect store.transactions []\n{}", goods.WhenNotPaid);
    // The three seconds give the game time to complete what the kill interrupted before the script
    // looks.
    for (int run = 0; run < restarts; ++run) {
        EXPECT_TRUE(PlayScript("wait-for-journal \"Store: connected\"\nwait 3\n" + expected, folder.Path));
    }
    // Checked after the last restart, so revenue that a restart had counted again would show as a
    // multiple of the price.
    ExpectPurchaseRevenue(folder.Path, course.IsPaid ? goods.Price : 0);
}

// Each product and each course occurs at least once.
class Purchase : public testing::TestWithParam<std::size_t> {};
// The remainder spreads 10 courses over 7 products. Course 7, paid later without a point, takes
// product 7 % 7 = 0, the explorer chest; the refusal at 8 takes no_ads and the failure at 9 takes
// no_ads_7_days.
TEST_P(Purchase, IsGrantedExactlyOnce) {
    BuyAndRestart(AllGoods[GetParam() % std::size(AllGoods)], AllCourses[GetParam()], 1);
}
INSTANTIATE_TEST_SUITE_P(Courses, Purchase, testing::Range<std::size_t>(0, std::size(AllCourses)));

// The whole table takes minutes. Run it with --gtest_also_run_disabled_tests after a change to the purchase service.
TEST(Purchases, DISABLED_EveryProductInEveryCourse) {
    // 7 products in 10 courses make 70 purchases, each with two restarts, so the game runs 210
    // times. The second restart shows that a transaction finished by the first is not granted
    // again.
    for (const Goods& goods : AllGoods) {
        for (const Course& course : AllCourses) BuyAndRestart(goods, course, 2);
    }
}

// The second of the two requests comes while the checkout is open, and a single Escape must close
// the matter. Cancelling, failing and having no network must leave no transaction. The pending
// purchase then blocks another request for the same product, and its 300 coins arrive once, from
// 100 to 400.
TEST(Purchases, TheCheckoutAsksOnceAndSaysWhyItFailed) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(R"(
        go-on
        answer store ask
        buy coins_300
        buy coins_300
        wait-for TestCheckout
        key Escape
        wait-for IapPurchaseCancelledPopup
        go-on
        buy coins_300
        tap TestCheckout/Fail
        wait-for IapFailPopup
        go-on
        network none
        buy coins_300
        wait-for IapFailPopup
        go-on
        expect store.transactions []
        network local

        # The player gives up waiting, and the goods come by themselves.
        buy coins_300
        tap TestCheckout/Pending
        tap AsyncLoading/Cancel
        buy coins_300
        wait-for-journal ExistingPurchasePending
        expect player.coins 100
        wait-for StorePurchaseSuccessPopup
        expect player.coins 400
        expect store.history ["coins_300"]
        wait-for-journal "event purchase product_id=coins_300 location=script result=success revenue_type=net"
        wait-for-journal "is_restore_purchase=False"
        wait-for-journal "user_ltv value=0.99"
    )",
                           folder.Path));
}

// The payment is kept waiting while the player comes to own the same thing in another way. The
// answer is switched back to yes before MadeOwned runs, because that may itself be a purchase and
// has to go through at once.
TEST(Purchases, WhatIsOwnedWhenItsPaymentArrivesIsReplacedByCoins) {
    struct Case {
        const char *MadeOwned, *Product;
        int Coins;
        const char* More = "";
    };
    // 90 coins stand in for the part that is already owned. The bundle adds its own 500 coins,
    // which makes 590.
    const Case cases[] = {
        {"buy starter_pack", "no_ads", 90},
        {"buy no_ads", "no_ads_7_days", 90},
        {"buy no_ads_7_days", "no_ads_3_days", 90},
        {"buy no_ads", "no_ads_bundle", 90 + 500},  // the rest of the bundle is still of use
        {"cheat PremiumMaps Activate\ncheat PremiumMaps Items 15", "premium_vikings", 90},
        // The player has reached the harbour meanwhile, but only the purchase opens its night map.
        {"cheat Trovara \"Collect all\"", "map_harbour", 90, "expect maps.harbour-night.unlocked true"},
    };
    // The balance is set to 0 after the thing is owned and before the late payment arrives, so the
    // final sum holds nothing but what that payment brought.
    for (const Case& c : cases) {
        const TemporaryFolder folder;
        EXPECT_TRUE(PlayScript(fmt::format(R"(
            go-on
            wait-for-journal "Store: connected"
            answer store later
            buy {}
            tap AsyncLoading/Cancel
            answer store yes
            {}
            wait 2
            cheat Currency.Coins "Coins balance" 0
            wait 12
            expect player.coins {}
            {}
        )",
                                           c.Product, c.MadeOwned, c.Coins, c.More),
                               folder.Path))
            << c.Product;
    }
}

// A new installation whose save knows of no purchase.
TEST(Purchases, NobodyPaysForWhatTheStoreSoldUnderAnotherName) {
    // Owned is what the store's file lists as finished, and Wanted is what the player then tries
    // to buy. The last case is the counterpart: no_ads does not include premium_vikings, so that
    // purchase must go through.
    const struct {
        const char *Owned, *Wanted;
        bool IsRefused = true;
    } cases[] = {
        {"starter_pack", "no_ads"},
        {"no_ads", "no_ads_7_days"},
        {"premium_vikings_reduced", "premium_vikings"},
        {"no_ads", "premium_vikings", false},
    };
    for (const auto& c : cases) {
        const TemporaryFolder folder;
        // The file has to be there before the game starts. The temporary Store is gone at the end
        // of this statement, so it does not overlap with the game's use of the folder.
        Store(folder.Path)
            .WriteFile("test-store.json",
                       fmt::format(R"([{{"Id": "1", "Product": "{}", "State": "Finished"}}])", c.Owned));
        EXPECT_TRUE(
            PlayScript(fmt::format("go-on\nwait-for-journal \"Store: connected\"\nbuy {}\nwait 2\nexpect store.{}",
                                   c.Wanted, c.IsRefused ? "history []" : fmt::format("history [\"{}\"]", c.Wanted)),
                       folder.Path))
            << c.Wanted;
    }
}

// Bought directly, a world that was already reached brings no coins and opens its night map. This
// differs from the late payment for map_harbour above, which also pays 90 coins. The avatar's
// payment arrives after the player stopped waiting, and must still open a popup.
TEST(Purchases, AReachedWorldIsBoughtForItsNightAndALateAvatarIsAnnounced) {
    const TemporaryFolder folder;
    EXPECT_TRUE(PlayScript(R"(
        go-on
        cheat Trovara "Complete next classic map"
        wait-for-journal "Store: connected"
        cheat Currency.Coins "Coins balance" 0
        buy map_harbour
        wait 2
        expect player.coins 0
        expect maps.harbour-night.unlocked true
        answer store later
        buy avatar_pirate
        tap AsyncLoading/Cancel
        wait-for IapSuccessPopup
    )",
                           folder.Path));
}

// Restores twice in a row, and each time a single popup must lie over the settings, although
// several products come back. The coins stay at 100, because the 300 bought earlier are used up by
// their grant and are not something owned.
TEST(Purchases, RestoringGivesANewSaveWhatIsOwnedOnce) {
    const TemporaryFolder folder;
    const std::string restore = R"(
        open "Trovara SettingsScreen"
        tap Restore
        wait 2
        expect views.open.0 IapSuccessPopup
        expect views.open.1 "Trovara SettingsScreen"
        go-on
    )";
    ASSERT_TRUE(PlayScript(
        "go-on\nbuy coins_300\nwait 2\nbuy no_ads\nwait 2\nbuy avatar_pirate\nwait 2\nbuy avatar_wizard\nwait 2",
        folder.Path));
    // Clears the save but relies on the test store still knowing its purchases. The receipt is
    // written afterwards so that it is not cleared too, and it alone brings back map_harbour.
    Store(folder.Path).DeleteAll();
    Store(folder.Path).WriteFile("receipts/map_harbour", "$2.99");
    EXPECT_TRUE(PlayScript("go-on\nbuy no_ads\nwait-for-journal DuplicateTransaction\ngo-on\n" + restore + restore + R"(
        expect store.history ["no_ads","avatar_pirate","avatar_wizard","map_harbour"]
        expect store.noAds.permanent true
        expect player.coins 100
    )",
                           folder.Path));
    // Restored goods were paid for earlier, so they must not count as revenue again.
    ExpectPurchaseRevenue(folder.Path, 0);
}

// The transaction may be finished only once its grant is on disk. In the first run the coins reach
// 400 in memory while the transaction stays paid. The second run starts from a save without them
// and grants again, so it must also find 400, not 700, and can then finish the transaction.
TEST(Purchases, AGrantThatCannotBeSavedIsNotAcknowledged) {
    const TemporaryFolder folder;
    Store(folder.Path).WriteFile("test-store.json", R"([{"Id": "1", "Product": "coins_300", "State": "Paid"}])");
    const std::string granted = "go-on\nexpect player.coins 400\nexpect store.transactions.0.state ";
    EXPECT_TRUE(PlayUntilKilled(granted + "paid\nkill", folder.Path, FillDisk));
    EXPECT_TRUE(PlayScript(granted + "finished", folder.Path));
}

// A finished transaction would not be offered for granting again, so one whose product cannot be
// found must remain paid and stay out of the history.
TEST(Purchases, APaidProductThatIsUnknownStaysUnfinished) {
    const TemporaryFolder folder;
    Store(folder.Path).WriteFile("test-store.json", R"([{"Id": "1", "Product": "gone", "State": "Paid"}])");
    EXPECT_TRUE(PlayScript("go-on\nexpect store.transactions.0.state paid\nexpect store.history []", folder.Path,
                           {"not registered. Id: gone"}));
}

}  // namespace
