// Coins in the whole game: how they start, are paid, are spent and are shown.
#include <gtest/gtest.h>

#include <cmath>

#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "app/data/wallet.h"
#include "base/files/files.h"
#include "engine/script/script_player.h"
#include "engine/store/store.h"
#include "game/economy/coins/coin_views.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/coins/currencies_feature.h"
#include "game/economy/currencies/currency_buttons.h"
#include "game/economy/wallet_coins/wallet_coins.h"
#include "game/map/device_time/device_time.h"
#include "game/map/map_records.h"
#include "game/model/products/currency_config.h"
#include "game/model/products/currency_data.h"
#include "testing/test_ads.h"
#include "testing/test_game.h"
#include "ui/views/views.h"

namespace {

// Runs the game on a temporary folder in one of two ways. Start keeps a game open so that a test
// can call its services directly, while Play runs a script to its end and closes the game. Several
// Plays in one test share the folder, so each continues from what the one before it saved.
class Coins : public testing::Test {
protected:
    void Start() {
        game.emplace(folder.Path);
        ASSERT_TRUE(game->RunUntilPlaying());
    }
    // Steps frames by hand until their fixed lengths add up to the given seconds; it does not
    // sleep.
    void Wait(double seconds) {
        for (double t = 0; t < seconds; t += Engine::FrameSeconds) game->Runs.Frame();
    }
    template <class V>
    V& Make(std::string_view name) {
        V& view = The<Views>().On(CanvasType::Game).Make<V>(name);
        // One frame passes before the view is handed out, so that a test does not work with a view
        // that has yet to see a frame.
        game->Runs.Frame();
        return view;
    }
    // One whole run of the game, with these remote values.
    void Play(const std::string& remote, const std::string& script) {
        // Written before the game is constructed, so that the values are there when it starts.
        WriteFile(folder.Path / "remote.json", remote);
        TestGame run(folder.Path);
        ScriptPlayer player(run.Runs, ParseScript("wait 5\n" + script + "\nquit", "coins"), folder.Path);
        AddAllCommands(player);
        // A non-zero exit code fails the test, and the script is printed to tell which of the runs
        // it was.
        EXPECT_EQ(run.Runs.Run(), 0) << script;
    }

    // Declared before the game, and so destroyed after it: the folder outlives the game that uses
    // it.
    const TemporaryFolder folder;
    std::optional<TestGame> game;
};

}  // namespace

TEST_F(Coins, StartOnceAndBecomeBoostersWhenSwitchedOff) {
    // GC earned now stays in the wallet, because the move of wallet coins was already marked as
    // done at this start. Hence 100 + 11 = 111.
    Play("{}", "expect player.coins 100\nreward Coins 11\nearn GC 5\nexpect player.coins 111");
    // The starting balance was awarded in the first run, so a new starting amount changes nothing.
    Play(R"({"Shop_InitialCoinsAmount": 7})", "expect player.coins 111");
    // 111 coins at 10 each buy 11 boosters: two rounds of five and one more. A round holds two
    // compasses and the extra booster is a compass too, which makes 5.
    Play(R"({"Trovara_IsCurrencyEnabled": false, "Trovara_CompensationCoinsPerBooster": 10})", R"(
wait-for CurrencyCompensationPopup
expect player.coins 0
expect player.consumables.Compass 5)");
    // Switching coins on again does not bring a second starting balance, as the award is still on
    // record.
    Play("{}", "expect player.coins 0");
}

TEST_F(Coins, AnExistingPlayersGiftWaitsUntilItIsClaimed) {
    std::filesystem::copy_file("src/testing/profiles/two_worlds_done.db", folder.Path / "player.db");
    const std::string gift = R"({"Shop_ExistingUserInitialCoinAmount": 50})";
    // This run quits without claiming. The amount owed stays stored, so the next run offers the
    // gift again.
    Play(gift, "wait-for ExistingUserInitialCurrencyClaimPopupView\nexpect player.coins 300");
    // The first back key claims the 50 and the second must do nothing: 300 + 50 = 350. The wait
    // gives the payment time to finish.
    Play(gift,
         "wait-for ExistingUserInitialCurrencyClaimPopupView\nkey Escape\nkey Escape\nwait 4\nexpect player.coins 350");
    // The claim was deleted when it was paid, so the back key has no gift to collect here.
    Play(gift, "key Escape\nwait 1\nexpect player.coins 350");
}

TEST_F(Coins, AChestPaysOnceAndAProductShowsItsPopup) {
    // The free chest takes the balance from 100 to 200, and a repeated back key adds nothing. The
    // second chest depends on a video that fails to show, so the balance has to stay at 200.
    Play(R"({"fendral_rewarded_enabled": true})", R"(
go-home
wait 2
open-chest MapComplete free
wait 2
key Escape
key Escape
wait 3
expect player.coins 200
ad-network rewarded fails-to-show
open-chest MapComplete video
wait 1
key Escape
wait 1
expect player.coins 200
grant-product darts_coins
wait 2
tap ContinueButton
wait 2
expect views.open.0 "Trovara MainMenu"
expect player.consumables.Darts 1)");
}

TEST_F(Coins, ThePurseCountsWhenTheyLandAndEndsOnTheBalance) {
    Start();
    auto& purse = Make<TrovaraCurrencyBalanceLabelView>("TrovaraCurrencyBalanceLabelView");
    // A second label listens to the same currency, so a completion reported per label would be
    // counted twice below.
    Make<TrovaraCurrencyBalanceLabelView>("TrovaraCurrencyBalanceLabelView");
    CurrenciesService& service = The<CurrenciesService>();
    int completions = 0;
    service.CollectCurrencyAtPosition(FlyingCurrencyOrigin{{200, 200}}, 100, MainCurrency(), {},
                                      [&] { ++completions; });
    Wait(1);
    // After one second the coins are still in the air, and the label shows the old balance.
    EXPECT_EQ(purse.DisplayedBalance(), 100);
    // Spends during the flight. The label must end on 100 + 100 - 30 = 170, not on the 200 that
    // the flight was started for.
    EXPECT_TRUE(service.TrySpendCurrency(30, MainCurrency(), {}));
    Wait(2);
    EXPECT_EQ(purse.DisplayedBalance(), 170);
    EXPECT_EQ(completions, 1) << "once for both labels";
    // An empty widget stands for one that has gone. The new balance is returned at once, without
    // waiting for the flight: 170 + 20 = 190.
    const double balance = service.CollectCurrencyAtPosition(OriginAt(Widget()), 20, MainCurrency(), {});
    EXPECT_EQ(balance, 190) << "also if the widget from which they fly has gone";
}

TEST_F(Coins, ButtonsPayAndChargeOnce) {
    EnableVideos(folder.Path);
    Start();
    Wait(3);  // the video loads
    auto& claim = Make<CurrencyClaimButtonView>("CurrencyClaimButtonView");
    auto& buy = Make<CurrencyPurchaseButtonView>("CurrencyPurchaseButtonView");
    std::string results;
    buy.Setup({&MainCurrency(), 150, true, 1, {}, [&] { results += "bought "; }, [&] { results += "short "; }});
    // 100 coins do not cover the price of 150, so this adds "short " to the results.
    EXPECT_FALSE(buy.TryPurchase());

    claim.Setup({.CurrencyData = &MainCurrency(), .Amount = 50, .RequireRv = true, .AllowMultipleClaims = true});
    EXPECT_TRUE(claim.TryClaim());
    EXPECT_FALSE(claim.TryClaim()) << "its video is pending";
    // Ends the button while its video is pending; the 50 coins must still arrive and bring the
    // balance to 150.
    claim.OwnCanvas().End(claim);
    EXPECT_TRUE(game->RunUntil([] { return MainCurrencyBalance() == 150; })) << "the video pays without its button";

    EXPECT_TRUE(buy.TryPurchase());
    EXPECT_EQ(MainCurrencyBalance(), 0);
    // Enough for another purchase, so that the refusal below cannot come from a lack of coins.
    The<CurrenciesService>().SetBalance(500, MainCurrency());
    EXPECT_FALSE(buy.TryPurchase()) << "sold out";
    // The sold-out attempt has called neither callback, or a third word would follow.
    EXPECT_EQ(results, "short bought ");
}

TEST_F(Coins, BadInputChangesNothingAndTheGiftRestsADay) {
    Start();
    CurrenciesService& service = The<CurrenciesService>();
    // A sum that is not a number is ignored, and the unchanged balance comes back.
    EXPECT_EQ(service.CollectCurrency(NAN, MainCurrency(), {}), 100);
    EXPECT_FALSE(service.TrySpendCurrency(-INFINITY, MainCurrency(), {}));

    CurrencyData gems;
    gems.Id = "Gems";
    gems.InitialBalance = 3;
    // A stored balance that cannot be read falls back to the initial 3, and the old text is kept
    // under a second key instead of being lost.
    The<Store>().SetText("Currencies.Balance.Gems", "many");
    EXPECT_EQ(service.GetBalance(gems), 3);
    EXPECT_EQ(The<Store>().GetText("Currencies.Balance.Gems.Unreadable"), "many");

    CurrencyConfig config = Config<CurrencyConfig>();
    // The first entry has no amount and the second has no number, so both are skipped. The third
    // must still be read after them.
    config.SideModeCurrencyData = "dailies;challenges:x;newarea:20";
    The<ConfigCatalog>().Replace(config);
    EXPECT_EQ(GetCurrencyRewardAmount(SideMode::Challenges), 0);
    EXPECT_EQ(GetCurrencyRewardAmount(SideMode::NewArea), 20);

    // No date is stored yet, which counts as a gift collected two days ago.
    EXPECT_TRUE(IsDailyFreeCoinGiftReadyOnStore());
    OnDailyCoinGiftCollected();
    AddToDeviceTime(std::chrono::hours(23));
    EXPECT_FALSE(IsDailyFreeCoinGiftReadyOnStore());
    // 23 hours and 61 minutes make 24 hours and 1 minute, just past the interval that must be
    // exceeded.
    AddToDeviceTime(std::chrono::minutes(61));
    EXPECT_TRUE(IsDailyFreeCoinGiftReadyOnStore());
}

TEST_F(Coins, TheOldestSavesCoinsMoveAndTheWalletsGoldFliesIntoItsLabel) {
    // The temporary Store is destroyed at the end of this statement, before the game starts on the
    // same folder.
    Store(folder.Path).SetInt("Game.Currency", 5);
    Start();
    // The 5 old coins are added to the starting 100; they neither replace it nor are overwritten
    // by it.
    EXPECT_EQ(MainCurrencyBalance(), 105);

    const Widget label = Make<CurrencyUiView>("CurrencyUiView").Root().Child(0);
    const GameEntity collection = CollectCurrencyAt(GoldCurrencyId, Vec2{200, 200}, 25);
    Wait(0.3);
    EXPECT_LT(std::stoi(label.Text()), 25) << "it counts while they fly";
    Wait(2);
    EXPECT_EQ(label.Text(), "25");
    // The entity of the collection is gone once the coins have landed.
    EXPECT_FALSE(collection);
}
