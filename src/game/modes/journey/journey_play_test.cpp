/*
 * Tests the journey mode in two ways. The JourneyPlay tests run scripts of taps and expectations
 * against a data folder of their own, where a remote.json overrides settings and a second script
 * picks up the save of the first. The JourneyRules tests start a game in the fixture, put the
 * saved position where they need it and call the service functions directly. Where they need live
 * orders, they run frames and keep closing popups, since a day waits for its opening popups to
 * close.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <set>

#include "app/config/config.h"
#include "app/data/user_data.h"
#include "app/systems/game_state_service.h"
#include "base/core/log.h"
#include "base/records/problems.h"
#include "ecs/contexts.h"
#include "engine/device/device.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/model/items/item_data.h"
#include "game/modes/journey/day_flow.h"
#include "game/modes/journey/journey_check.h"
#include "game/modes/journey/journey_config.h"
#include "game/modes/journey/journey_service.h"
#include "game/modes/journey/orders.h"
#include "testing/play_script.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"

using namespace JourneyModeService;

namespace {

// Brings a new player to the journey tab with the mode unlocked by cheat and a balance of exactly
// 100 coins. The coin amounts expected further down count from that 100.
const std::string OnTheTab = R"(
    go-on
    cheat Trovara "Collect all"
    wait 1
    go-home
    go-on
    cheat "Journey Mode" UnlockJourneyMode
    cheat Currency.Coins "Coins balance" 100
    tap tab Journey
    wait 1
)";
const std::string OpenDay = "wait-for JourneyModeGoalPopup\ngo-on\n";
const std::string OpenFirstDay = "tap PlayButton\ntap StartButton\n" + OpenDay;

// Each line taps whatever is asked for when it runs, so the script needs no knowledge of the
// orders. Zero portions give an empty script.
std::string Serve(int portions) {
    std::string script;
    while (portions-- > 0) script += "tap asked-item\n";
    return script;
}

// Both thresholds are set to 2, and the second counts on from the first. So the mode is locked
// after one find, unlocked after two, and announced after four.
TEST(JourneyPlay, FindsUnlockAndAnnounceIt) {
    const TemporaryFolder data;
    std::ofstream(data.Path / "remote.json") << R"({"JourneyMode_AmountOfItemsToFeatureUnlock": 2,
        "JourneyMode_AmountOfItemsToCollectForAnnouncementPopup": 2, "JourneyMode_LevelUnlockCoinCosts": "0,free"})";
    EXPECT_TRUE(PlayScript(R"(
        go-on
        load-map harbour
        tap item any
        expect journey.unlocked false
        tap item any
        expect journey.unlocked true
        tap item any
        tap item any
        tap JourneyAnnouncementPopup/PlayButton
        wait-for "Trovara MainMenu"
        expect home.tab Journey
    )",
                           data.Path));
}

// Follows the money through a whole day. The 100 coins grow by 24 to 124, the first upgrade takes
// 60 and leaves 64, and the one for another dish leaves 4. That is too little for a third, so the
// tap opens the store and the hamburger stays at level 1. The unasked item at the start must not
// count as served.
TEST(JourneyPlay, ADayIsServedPaidAndUpgraded) {
    const TemporaryFolder data;
    EXPECT_TRUE(PlayScript(OnTheTab + OpenFirstDay + R"(
        tap unasked-item
        key Escape
        wait-for HomeConfirmPopup
        key Escape
        grant-product compass_coins
        wait-for StorePurchaseSuccessPopup
        key Escape
        wait 2
        key Escape
        expect journey.playing.served 0
        expect map.total 20
    )" + Serve(6) + R"(
        wait-for-journal "result=complete"
        expect journey.day 1
        expect journey.stars.0.stars 3
        expect player.coins 124
        tap Upgrade
        tap OnUpgradeClick
        expect journey.upgrades.hamburger 1
        expect journey.bought false
        expect player.coins 64
        tap 815 1000  # another dish
        expect player.coins 4
        wait 1  # the second half of a double tap does nothing
        tap OnUpgradeClick
        wait-for StorePopup
        expect journey.upgrades.hamburger 1
        key Escape
        wait-for JourneyUpgradePopup
        key Escape
        wait-for JourneyModeMapCompletePopup
        key Escape
        wait-for "Trovara MainMenu"
        expect home.tab Journey
        expect journey.playing null
    )",
                           data.Path));
}

// The save stands at restaurant 2, day 3, while the very first day is played again. The first
// time-out is answered with more time and the second with MissOut, which must start the same day
// over, still as a replay and with nothing lost.
TEST(JourneyPlay, AReplaySurvivesATimeOutAndARestart) {
    const TemporaryFolder data;
    EXPECT_TRUE(PlayScript(OnTheTab + R"(
        cheat "Journey Mode" TargetMapIndex 2
        cheat "Journey Mode" TargetMapStepIndex 3
        cheat "Journey Mode" ApplyTargetMapSettings
        tap tab Home
        tap tab Journey
        wait 1
        tap Day1
        tap StartButton
    )" + OpenDay + R"(
        expect journey.playing.replay true
        wait 85
        tap AddTime
        wait 1
        expect views.open.0 TrovaraGameUiJourney
        wait 55
        tap MissOut
    )" + OpenDay + R"(
        expect journey.playing.replay true
        expect journey.playing.day 0
        expect journey.playing.lost 0
    )",
                           data.Path));
    // A second script on the same folder starts the game again from its save. Day 3 shows that the
    // replay did not move the saved position.
    EXPECT_TRUE(PlayScript("wait-for \"Trovara MainMenu\"\nexpect journey.day 3", data.Path));
}

// Finishes one day with stars, one with the version set to 0, and then returns to the default
// settings, all on one save. Both days must show three stars at the end, including the one
// finished while stars were off.
TEST(JourneyPlay, StarsOutlastTheVersionWithoutStars) {
    const TemporaryFolder data;
    const std::string finish = "cheat \"Journey Mode\" CompleteCurrentLevelWithFullStars\nwait 1\nquit";
    // The first two runs are asserted, because the last one reads the save they leave behind.
    ASSERT_TRUE(PlayScript(OnTheTab + OpenFirstDay + finish, data.Path));
    std::ofstream(data.Path / "remote.json") << R"({"JourneyMode_JourneyModeVersion": 0})";
    const std::string onTheTab = "go-on\ntap tab Journey\nwait 1\n";
    ASSERT_TRUE(PlayScript(onTheTab + "tap PlayButton\n" + OpenDay + finish, data.Path));
    std::ofstream(data.Path / "remote.json") << "{}";
    EXPECT_TRUE(PlayScript(onTheTab + "expect journey.stars.0.stars 3\nexpect journey.stars.1.stars 3", data.Path));
}

// The tap goes to a fixed point, so the window is first given the size for which that point was
// chosen. The settings screen must still be on top afterwards.
TEST(JourneyPlay, TheHomeButtonCannotBePressedBesideAnOpeningScreen) {
    const TemporaryFolder data;
    EXPECT_TRUE(PlayScript(OnTheTab + OpenFirstDay + R"(
        resize 1440 900
        wait 1
        open "Trovara SettingsScreen"
        tap 313 42
        wait 1
        expect views.open.0 "Trovara SettingsScreen"
    )",
                           data.Path));
}

// Cheats finish every day but the last and then the last one, which brings up the offer of the
// next restaurant. Both buttons of that popup are tried and must buy nothing. The balance is then
// set to the exact price of 300, so an expected 0 proves both that an equal amount suffices and
// that the full price was taken.
TEST(JourneyPlay, TheNextRestaurantIsBoughtOnTheTab) {
    const TemporaryFolder data;
    // No more stars are asked for than the first restaurant has.
    std::ofstream(data.Path / "remote.json") << R"({"JourneyMode_LevelUnlockStarCosts": "0,99"})";
    EXPECT_TRUE(PlayScript(OnTheTab + "cheat \"Journey Mode\" CompleteAllStepsInMapExceptLast\n" + OpenFirstDay + R"(
        cheat "Journey Mode" CompleteCurrentLevelWithFullStars
        tap Continue
        tap JourneyNewRestaurantUnlockedPopup/GreyButton
        tap UnlockButton
        tap JourneyNewRestaurantUnlockedPopup/ExitButton
        expect journey.bought false
        cheat Currency.Coins "Coins balance" 300  # exactly enough
        tap UnlockButton
        expect journey.bought true
        expect player.coins 0
        tap PlayButton
        wait-for-journal "kitchen_unlock name=pizzeria id=1"
    )",
                           data.Path));
}

struct JourneyRules : testing::Test {
    void SetUp() override {
        // Waits for the game to be ready before any test body runs. Maybe covers the first frames,
        // in which the service may not exist yet.
        ASSERT_TRUE(
            Running.RunUntil([] { return Maybe<GameStateService>() && The<GameStateService>().IsGameReady(); }));
    }

    // Must stay above Running: members are built in order of declaration, and the game needs the
    // path. They are destroyed in reverse, so the game ends before its folder goes.
    TemporaryFolder Data;
    TestGame Running{Data.Path};
};

// Replays the day {0, 7} four times with restaurant 1 already bought, and checks that neither the
// position nor the purchase changes.
TEST_F(JourneyRules, AReplayKeepsTheBestStarsAndPaysOnlyNewOnes) {
    SetMapAndStepIndex(1, 0, true);
    const std::vector<int>& worth = GetStepConfig(0, 7)->StarsUpTo;
    // The rows build on each other. A score just below the first threshold earns nothing, and one
    // above the second gives two stars and pays worth[1]. A poorer score then keeps the two stars
    // and pays 0, and the third star pays only the difference, worth[2] - worth[1].
    const struct {
        int Score, Stars, Coins;
    } replays[] = {
        {worth[0] - 1, 0, 0}, {worth[1] + 1, 2, worth[1]}, {worth[0], 2, 0}, {worth[2], 3, worth[2] - worth[1]}};
    for (const auto& [score, stars, coins] : replays) {
        EXPECT_EQ(SaveFinishedDay({.Day = {0, 7}, .ScoreFromPricesPerPortion = score, .IsBeingPlayedFromNode = true}),
                  coins);
        EXPECT_EQ(GetTotalStarsCollected(), stars);
        EXPECT_EQ(GetUserData()->Position(), (JourneyPosition{1, 0}));
        EXPECT_TRUE(GetUserData()->HasPurchasedCurrentMap);
    }
}

TEST_F(JourneyRules, PatienceStopsAtTheTap) {
    GameContext& game = Game();
    ASSERT_TRUE(Running.RunUntil([&] { return game.Has<MapPopulated>() && !game.Has<LevelLoading>(); }));
    UnlockJourneyMode();
    LoadNextJourneyMap();
    GameEntity dish;
    // Clears the way for the day and then looks for an uncollected item whose customer has less
    // patience left than the given share. The match is left in dish for the code after the wait.
    const auto isOrderedWithPatienceBelow = [&](float patience) {
        The<ModalService>().CloseAllPopups();
        The<ModalService>().CloseAllScreens();
        for (const GameEntity item : game.Group(UncollectedItemsMatcher)) {
            const GameEntity slot = OrderFor(item);
            if (slot && slot.Get<JourneyOrder>().CustomerPatiencePercentage < patience) dish = item;
        }
        return bool(dish);
    };
    ASSERT_TRUE(Running.RunUntil([&] { return isOrderedWithPatienceBelow(0.5f); }));
    The<Device>().IsInFront = false;
    // One frame lets the game notice that it is no longer in front. Patience is read after it, and
    // must then be exactly equal 60 frames later.
    Running.Runs.Frame();
    const float patience = OrderFor(dish).Get<JourneyOrder>().CustomerPatiencePercentage;
    for (int frame = 0; frame < 60; ++frame) Running.Runs.Frame();
    EXPECT_EQ(OrderFor(dish).Get<JourneyOrder>().CustomerPatiencePercentage, patience) << "behind another window";
    The<Device>().IsInFront = true;
    // The search reports success while dish is set, so the old match has to go before the next
    // wait.
    dish = {};
    ASSERT_TRUE(Running.RunUntil([&] { return isOrderedWithPatienceBelow(0.005f); }));  // about 0.15 seconds are left

    const GameEntity slot = OrderFor(dish);
    dish.Set<CollectableClicked>(true);
    // The patience left covers about 9 frames at 60 a second. Running 60 frames therefore outlasts
    // it, and the order would be canceled if the tap did not stop the clock.
    for (int frame = 0; frame < 60; ++frame) {
        Running.Runs.Frame();
        ASSERT_NE(slot.Get<JourneyOrder>().OrderStatus, JourneyOrderStatus::OrderCanceled) << "frame " << frame;
    }
    EXPECT_EQ(slot.Get<JourneyOrder>().CurrentOrderCount, 1);
    // Serving the portion has filled the patience up again, so it stands near full and not near
    // the 0.005 it had at the tap.
    EXPECT_GT(slot.Get<JourneyOrder>().CustomerPatiencePercentage, 0.9f);
}

// Watches 4000 frames, a little over a minute of play. The set of a frame refuses a customer who
// already stands in another slot, while the set for the whole run collects everybody who came. The
// final count of four shows that the check met enough different customers to mean something.
TEST_F(JourneyRules, NobodyStandsAtTheCounterTwice) {
    GameContext& game = Game();
    ASSERT_TRUE(Running.RunUntil([&] { return game.Has<MapPopulated>() && !game.Has<LevelLoading>(); }));
    UnlockJourneyMode();
    LoadNextJourneyMap();
    std::set<const JourneyCustomerData*> seen;
    for (int frame = 0; frame < 4000; ++frame) {
        The<ModalService>().CloseAllPopups();
        Running.Runs.Frame();
        std::set<const JourneyCustomerData*> atCounter;
        for (const GameEntity slot : game.Group(JourneyOrdersMatcher)) {
            const JourneyOrder& order = slot.Get<JourneyOrder>();
            // An idle slot has nobody at the counter, so its customer data must not count.
            if (order.OrderStatus == JourneyOrderStatus::Idle) continue;
            ASSERT_TRUE(atCounter.insert(order.CustomerData).second) << "frame " << frame;
        }
        seen.merge(atCounter);
    }
    EXPECT_EQ(seen.size(), 4u);
}

// Entries of MapStarData are restaurant, day and stars. Day {0, 0} has all three stars and is
// closed, {0, 1} has two and stays open, and {1, 0} opens only with the purchase. {1, 1} lies
// beyond the saved position and remains closed even then.
TEST_F(JourneyRules, ANodeTakesATapWhenItIsOpenAndLacksStars) {
    SetMapAndStepIndex(1, 0, false);
    SaveUserData([](JourneyModeUserData& data) { data.MapStarData = {{0, 0, 3}, {0, 1, 2}}; });
    EXPECT_FALSE(CanPlayFromNode({0, 0}));
    EXPECT_TRUE(CanPlayFromNode({0, 1})) << "stars can be earned while the next restaurant is not bought";
    EXPECT_FALSE(CanPlayFromNode({1, 0}));
    UnlockNextMap();
    EXPECT_TRUE(CanPlayFromNode({1, 0}));
    EXPECT_FALSE(CanPlayFromNode({1, 1}));
    EXPECT_FALSE(CanPlayFromNode({2, 0}));
}

// Each case stores a raw record, repairs it, and compares the position and the number of
// complaints. Null lists and a missing step are accepted in silence. Day 8 carries over into the
// next restaurant, restaurant 70 falls back to {3, 0}, and negative values rise to {0, 0}. Star
// data of the wrong type costs one line but not the position. The mode must be unlocked after each
// repair, even when the text cannot be parsed.
TEST_F(JourneyRules, ABadRecordIsRepairedWithOneLine) {
    const struct {
        const char* Stored;
        JourneyPosition Repaired;
        int Lines;
    } cases[] = {
        {R"({"FeatureUnlocked":true,"MapStarData":null,"ItemUpgradeData":null,"CurrentMapIndex":3})", {3, 0}, 0},
        {R"({"FeatureUnlocked":true,"CurrentMapIndex":1,"CurrentStepIndex":8})", {2, 0}, 1},
        {R"({"FeatureUnlocked":true,"CurrentMapIndex":70,"CurrentStepIndex":2})", {3, 0}, 1},
        {R"({"FeatureUnlocked":true,"CurrentMapIndex":-1,"CurrentStepIndex":-5})", {0, 0}, 1},
        {R"({"FeatureUnlocked":true,"MapStarData":7,"CurrentMapIndex":1,"CurrentStepIndex":2})", {1, 2}, 1},
        {"{broken", {0, 0}, 1},
    };
    for (const auto& [stored, repaired, expectedLines] : cases) {
        int lines = 0;
        // Counts warnings and anything graver, and has to exist before the record is stored and
        // repaired.
        const LogWatch watch([&](const LogLine& line) { lines += line.Level >= LogLevel::Warn; });
        The<UserData>().SetText("Game.Trovara.UserData", stored);
        RepairUserData();
        EXPECT_TRUE(IsFeatureUnlocked()) << stored;
        EXPECT_EQ(NextDay(), repaired) << stored;
        EXPECT_EQ(lines, expectedLines) << stored;
    }
}

// Position {3, 0} must still offer six dishes, with sushi first. Each one is raised to the top
// level, Levels - 1 because levels count from zero. Asking before each upgrade shows that the
// answer turns true only with the last one.
TEST_F(JourneyRules, TheLastRestaurantKeepsItsUpgradesAtComingSoon) {
    SetMapAndStepIndex(3, 0, false);
    ASSERT_EQ(UpgradesOnOffer().size(), 6u);
    EXPECT_EQ(UpgradesOnOffer().front()->Item->Id, "sushi");
    for (const JourneyModeItemUpgradeData* upgrades : UpgradesOnOffer()) {
        EXPECT_FALSE(HasAllItemsUpgraded());
        OnItemUpgrade(*upgrades, JourneyModeItemUpgradeData::Levels - 1);
    }
    EXPECT_TRUE(HasAllItemsUpgraded());
}

// Adds a second entry for the same dish, bound to restaurant 1 with a price of 20. Restaurant 1
// must use it, while restaurants 0 and 2 keep the 4 of the first entry.
TEST_F(JourneyRules, ADishEarnsWhatTheUpgradesOfItsRestaurantShow) {
    JourneyModeConfig config = Config<JourneyModeConfig>();
    JourneyModeItemUpgradeData entry = config.ItemUpgradeData[0];
    entry.MapIndex = 1;
    entry.CoinsData[0].PricePerPortion = 20;
    config.ItemUpgradeData.push_back(entry);
    // Puts the changed copy in place of the loaded config for as long as this object lives.
    const Provide<const JourneyModeConfig> twoEntries{config};
    for (const auto& [restaurant, price] : {std::pair{0, 4}, {1, 20}, {2, 4}}) {
        SetMapAndStepIndex(restaurant, 0, false);
        EXPECT_EQ(PricePerPortion(*entry.Item), price) << restaurant;
    }
}

// Breaks one rule of the config at a time and looks for a fragment of the message that should name
// it. The lambdas capture nothing, which is what lets them be stored as plain function pointers.
TEST_F(JourneyRules, TheCheckNamesWhatCannotBePlayed) {
    const struct {
        void (*Break)(JourneyModeConfig&);
        const char* Message;
    } cases[] = {
        {[](JourneyModeConfig& c) { c.LevelDesignData[0].LevelConfig[0].TotalItemCount = 5; }, "fewer than its goal"},
        {[](JourneyModeConfig& c) {
             c.LevelDesignData[0].LevelConfig[0] = {9, 1, 1, false, {}, 0, true, 50, 9, {1, 2, 3}};
         },
         "no unlocked dish"},
        {[](JourneyModeConfig& c) { c.ItemUpgradeData[0].CoinsData.pop_back(); }, "'hamburger' needs an entry"},
        {[](JourneyModeConfig& c) { c.ItemUpgradeData[0].MapIndex = 1; }, "'hamburger' needs an entry"},
        {[](JourneyModeConfig& c) { c.LevelDesignData[1].LevelConfig[2].StarsUpTo[2] = 999; }, "day 2: its last star"},
        {[](JourneyModeConfig& c) { c.LevelUnlockStarCosts.Values = {0, 25}; }, "restaurant 1 needs 25 stars"},
    };
    for (const auto& [breakIt, message] : cases) {
        // A fresh copy for each case, so that the damage of one does not carry over into the next.
        JourneyModeConfig config = Config<JourneyModeConfig>();
        breakIt(config);
        const Provide<const JourneyModeConfig> broken{config};
        // Claims that everything asked about exists, which leaves the broken config as the reason
        // for a complaint.
        const auto exists = [](std::string_view) { return true; };
        Problems problems;
        CheckJourney("JourneyMode.json", exists, exists, problems);
        EXPECT_NE(problems.Text().find(message), std::string::npos) << problems.Text();
    }
}

}  // namespace
