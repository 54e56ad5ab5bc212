/*
 * Plays whole seasons of the Farm pass against a saved folder: the start by a find, tokens and
 * gifts, the last chance, purchases, clocks that jump and damaged saves. Most tests write a save
 * and then run scripts at chosen times, and one run hands its state to the next only through that
 * folder. The others hold a TestGame, step its frames and read the entities directly. The save has
 * to be written before the game starts, and the times in the scripts are chosen against the dates
 * that BeginSeason stores.
 */
#include <gtest/gtest.h>

#include "app/config/config.h"
#include "app/tracking/tracking.h"
#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "base/records/problems.h"
#include "engine/canvas/canvas.h"
#include "engine/input/input.h"
#include "engine/store/store.h"
#include "game/economy/inventory_records.h"
#include "game/liveops/battle_pass/battle_pass_feature.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/battle_pass/battle_pass_rewards.h"
#include "game/liveops/battle_pass/battle_pass_screens.h"
#include "game/liveops/battle_pass/battle_pass_season.h"
#include "game/liveops/battle_pass/main_screen.h"
#include "game/liveops/farm_pass/farm_pass_config.h"
#include "game/liveops/farm_pass/farm_pass_feature.h"
#include "game/map/map_records.h"
#include "game/model/products/product_data.h"
#include "level_loop/level_records.h"
#include "services/ads/ad_service.h"
#include "testing/play_script.h"
#include "testing/test_ads.h"
#include "testing/test_game.h"
#include "ui/modals/modal_service.h"

using namespace BattlePassService;
using namespace std::chrono_literals;

namespace {

class FarmPassPlay : public testing::Test {
protected:
    // One find before the pass starts. A season lasts two days.
    FarmPassPlay() {
        // 172800 seconds are the two days. Three tokens a day is the limit that the first test
        // uses up.
        WriteFile(data.Path / "remote.json", R"({"FarmBattlePass_DurationSeconds": 172800,
            "FarmBattlePass_TokenSpawningIntervalSeconds": -30, "FarmBattlePass_MaxSpawnedTokensPerDay": 3})");
        Store saved(data.Path);
        // The next find makes 162, with which the pass starts.
        saved.SetInt("Game.Trovara.TotalCollectedItemsInAllMaps", 161);
        saved.SetInt("Game.Trovara.Compass.TutorialComplete", 1);
    }

    // The first season began on 1 March 2027 at 8:00, and its track was seen.
    void BeginSeason(int level = 0) {
        Store saved(data.Path);
        saved.SetText("BattlePass.FarmPass_1.Start", "1803888000");
        saved.SetText("BattlePass.FarmPass_1.End", "1804060800");
        saved.SetInt("BattlePass.FarmPass_1.WasActiveLastSession", 1);
        saved.SetInt("BattlePass.FarmPass_1.Level", level);
        saved.SetInt("FarmPass_1_WasMainScreenSeenKey", 1);
    }

    // One run that starts at this time of March 2027, such as "01T09".
    testing::AssertionResult PlayAt(std::string_view dayAndHour, std::string_view script) {
        return PlayScript(fmt::format("set-clock 2027-03-{}:00:00\n{}", dayAndHour, script), data.Path);
    }

    // An ASSERT needs a function that returns void, and a failure leaves only this helper, not the
    // test that called it.
    static void StartGame(TestGame& game) {
        ASSERT_TRUE(game.RunUntilPlaying());
        The<ModalService>().CloseAllScreens();
        RunFrames(game, 60);
    }

    static void RunFrames(TestGame& game, int count) {
        for (int frame = 0; frame < count; ++frame) game.Runs.Frame();
    }

    // A member of the fixture, so the folder outlives each game that a test creates in it.
    const TemporaryFolder data;
};

// Gifts are numbered across both tracks, two for each level: Free0 is rewards.0, Premium0 is
// rewards.1 and Free1 is rewards.2. Three tokens reach level 1, which opens Free0. Free1 needs
// another level and Premium0 the golden ticket, so tapping them leaves them locked.
TEST_F(FarmPassPlay, ANewPlayerFindsTheTokensOfTwoDaysAndClaimsAGift) {
    EXPECT_TRUE(PlayAt("01T09", R"(
        go-on
        expect pass.buttonShown false
        tap item any
        go-on
        expect pass.active true
        wait-for-journal "battle_pass_main"
        wait 4
        expect pass.tokensOnMap 2
        tap token
        go-on
        tap token
        go-on
        tap token
        wait 4
        go-on
        expect pass.tokensOnMap 0
        expect pass.level 1
        tap OpenBattlePass
        tap ContinueButton
        tap Free1
        expect pass.rewards.2.state Locked
        tap Premium0
        expect pass.rewards.1.state Locked
        tap Free0
        wait-for-journal "reward_claim"
        wait 0.1
        quit)"));
    // A new day starts the daily count at 0, while the total grows from 3 to 4. Setting the clock
    // back to 1 March must not bring that day's count back: it stays at 1. The button goes on a
    // map whose mode the pass does not support, and returns at home.
    EXPECT_TRUE(PlayAt("02T09", R"(
        go-on
        expect pass.rewards.0.state Claimed
        expect pass.tokensToday 0
        tap token
        expect pass.totalTokens 4
        set-clock 2027-03-01T10:00:00
        wait 1
        expect pass.tokensToday 1
        load-map harbour Hard
        expect pass.buttonShown false
        go-home
        expect pass.buttonShown true)"));
}

TEST_F(FarmPassPlay, ASeasonRunsThroughItsLastChanceIntoTheNext) {
    // Level 1 has been reached, so Premium0 lacks only the ticket.
    BeginSeason(1);
    // The first purchase fails and must leave the ticket for sale; the second succeeds. With the
    // booster one found token counts as 2 tokens of progress but as 1 of the day, so the booster
    // does not use up the daily limit.
    EXPECT_TRUE(PlayAt("01T09", R"(
        go-on
        tap OpenBattlePass
        tap GoldenTicketButton
        answer store fail
        tap Buy
        tap IapFailPopup/Close
        answer store yes
        tap Buy
        wait-for FarmPassGoldenTicketPurchasedPopup
        go-on
        tap Premium0
        expect pass.rewards.1.state Claimed
        tap BoosterButton
        tap Buy
        wait 3
        tap FarmPassMainScreen/Close
        tap token
        expect pass.tokens 2
        expect pass.tokensToday 1
        quit)"));
    // The booster outlasts a restart and then runs out. The end closes what sells, and the offer waits at home.
    EXPECT_TRUE(PlayAt("02T08", R"(
        go-on
        expect pass.booster 2
        pause 7200
        wait 0.1
        expect pass.booster 0
        wait-for StarterPackOfferPopup
        go-on
        tap OpenBattlePass
        tap GetAllRewardsButton
        wait-for BattlePassOfferPopup
        pause 82800
        wait 2
        expect views.open.0 "Trovara GameUi"
        expect pass.lastChance true
        expect pass.tokensOnMap 0
        go-home
        tap BattlePassReachedRewardsPopup/Close
        wait-for FarmPassExtraDurationPopup
        go-on
        quit)"));
    // 72000 seconds are 20 hours, which lead from 12:00 on 4 March to 8:00 on 5 March, the very
    // end of the last chance. The next season exists at once but stays inactive until a find, and
    // takes over neither level nor ticket.
    EXPECT_TRUE(PlayAt("04T12", R"(
        go-on
        expect pass.lastChance true
        expect pass.goldenTicket true
        pause 72000
        wait 0.1
        expect pass.id FarmPass_2
        expect pass.active false
        load-map harbour
        go-on
        tap item any
        expect pass.active true
        expect pass.level 0
        expect pass.goldenTicket false
        expect pass.rewards.1.state Locked
        expect pass.rewards.37.name Avatar_shepherd)"));
}

// The three bought days are over when the last run starts at 11:00 on 6 March, so the last chance
// is back, this time without an offer of more days. Buying all gifts there leaves nothing to
// claim, and the next season comes without waiting for the two days to pass.
TEST_F(FarmPassPlay, TheExtraDurationIsSoldOnceAndAllRewardsEndTheLastChance) {
    BeginSeason();
    EXPECT_TRUE(PlayAt("03T09", R"(
        go-on
        go-home
        tap FarmPassExtraDurationPopup/Buy
        wait-for FarmPassExtraDurationPurchasedPopup
        wait-for-journal "'The last chance!' for 2027-03-07T09"
        quit)"));
    EXPECT_TRUE(PlayAt("03T10", R"(
        go-on
        expect pass.extraDuration true
        expect pass.lastChance false
        quit)"));
    EXPECT_TRUE(PlayAt("06T11", R"(
        go-on
        expect pass.lastChance true
        tap OpenBattlePass
        tap BattlePassOfferPopup/Buy
        wait-for-journal "reward_claim"
        go-on
        expect premium.method BattlePass
        expect pass.id FarmPass_2
        expect pass.rewards.38.name Coins_90)"));
}

TEST_F(FarmPassPlay, TheEndGivesWhatWasReachedAlsoForATicketThatIsPaidLate) {
    // At level 1 the first gift of each track is reached, the golden one only with a ticket.
    BeginSeason(1);
    // The store answers later, so this run ends with the ticket ordered but not paid. The second
    // run starts after the season's end, and the ticket must still arrive in time for the reached
    // golden gift.
    EXPECT_TRUE(PlayAt("01T09", R"(
        wait-for-journal "Store: connected"
        answer store later
        buy pass_golden_ticket
        wait 1
        quit)"));
    EXPECT_TRUE(PlayAt("03T09", R"(
        wait-for-journal "Store: connected"
        go-on
        go-home
        tap BattlePassReachedRewardsPopup/Close
        expect pass.rewards.0.state Claimed
        expect pass.rewards.1.state Claimed
        expect player.coins 220
        tap FarmPassExtraDurationPopup/Buy
        wait 3
        expect pass.lastChance false
        expect pass.goldenTicket true)"));
}

TEST_F(FarmPassPlay, NothingIsSoldToAPlayerWhoHasReachedEverything) {
    // Level 20 is the last. With the ticket as well, the popup hands over everything, so neither
    // gifts nor days are left to offer and season 2 follows at once.
    BeginSeason(20);
    // A temporary Store, gone at the end of the statement and so before the game opens the same
    // folder.
    Store(data.Path).SetInt("FarmPass_1_GoldenTicketIapPurchased", 1);
    EXPECT_TRUE(PlayAt("03T09", R"(
        wait-for-journal "cancel notification 7303"
        go-on
        go-home
        tap BattlePassReachedRewardsPopup/Close
        expect premium.unlocked true
        expect pass.id FarmPass_2)"));
}

TEST_F(FarmPassPlay, NobodyIsRemindedOfTokensWhoHasReachedTheLastLevel) {
    BeginSeason(20);  // without the golden ticket, whose gifts are still for sale
    EXPECT_TRUE(PlayAt("01T09", "wait-for-journal \"cancel notification 7302\""));
}

TEST_F(FarmPassPlay, PurchasesThatArriveBetweenSeasonsGoToTheNext) {
    BeginSeason();
    // On 9 March the first season and its last chance are over, and season 2 waits for a find. The
    // ticket must not count for the waiting pass yet, but must not be lost either.
    EXPECT_TRUE(PlayAt("09T09", R"(
        go-on
        expect pass.id FarmPass_2
        buy pass_golden_ticket
        wait-for IapSuccessPopup
        buy pass_extra_days
        wait 3
        expect pass.goldenTicket false
        quit)"));
    // The find starts season 2, which takes up both waiting purchases. 345600 seconds are four
    // days: more than the two of a season, but less than the five with the extra days, so the
    // season still runs.
    EXPECT_TRUE(PlayAt("09T10", R"(
        go-on
        cheat Trovara "Collect one"
        go-on
        expect pass.goldenTicket true
        buy pass_extra_days
        wait-for IapSuccessPopup  # a season is extended only once
        pause 345600
        go-on
        expect pass.id FarmPass_2
        expect pass.active true
        expect pass.lastChance false)"));
}

TEST_F(FarmPassPlay, DamagedValuesAreMendedAndSeasonsLeaveNothingBehind) {
    {
        // The block closes this Store before the game opens the folder.
        Store saved(data.Path);
        saved.SetInt("BattlePass.FarmPass_1.Level", 99);
        saved.SetInt("BattlePass.FarmPass_1.1.Reward.0.State", 7);
        saved.SetText("BattlePass.FarmPass_1.End", "-5");
        // The comma stands for the decimal point, and the value must be read as 1000.5.
        saved.SetText("FarmPass_1_TokensBoosterPurchaseDate", "1000,5");
    }
    TestGame game(data.Path);
    StartGame(game);
    // Level 99 is cut to the last level, 20, and the unknown reward state 7 counts as locked.
    EXPECT_EQ(LevelOf(FarmPass()), 20);
    EXPECT_TRUE(HasState(GetPremiumRewards("FarmPass_1").front(), RewardState::Locked));
    EXPECT_EQ(UnixSeconds(FarmPass().Get<BattlePassTokensBoosterPurchaseDate>().Value), 1000.5);

    Game().Replace(TotalCollectedItemsInAllMaps{200});
    // The count to return to: a season that left an entity behind would raise it with each round
    // of the loop.
    const std::size_t entities = The<BattlePassContext>().Entities().size();
    for (int season = 1; season <= 10; ++season) {
        ASSERT_EQ(IdOf(FarmPass()), fmt::format("FarmPass_{}", season));
        TryStart(FarmPass());
        RunFrames(game, 3);
        // The screen is open when the season ends, so the test also covers a screen whose pass is
        // destroyed beneath it.
        ASSERT_TRUE(ShowMainScreen(FarmPass(), "test"));
        RunFrames(game, 3);
        // Ends the season without moving the clock.
        SetBattlePassCooldown(IdOf(FarmPass()), 0);
        RunFrames(game, 63);
        // Only the first season has reached gifts, from its mended level 20; the later ones start
        // at level 0.
        if (season == 1) GiveReachedRewards(FarmPass());
        RunFrames(game, 63);
    }
    RunFrames(game, 60);
    EXPECT_FALSE(The<ModalService>().HasScreen<BattlePassMainScreenView>());
    EXPECT_EQ(The<BattlePassContext>().Entities().size(), entities);
    EXPECT_TRUE(Game().Group(All<BattlePassBridge>()).IsEmpty());
}

// The remote value says two days. It is that of the next season and of one whose dates are lost.
TEST_F(FarmPassPlay, OnlyADamagedEndDateIsReplacedByTodaysDuration) {
    // The first two ends lie far beyond what a season can last, so the duration of today takes
    // their place, with 259200 seconds more if the extra days were bought. The third is 1806307200
    // - 1803888000 = 2419200 seconds after the start, or 28 days. That is longer than the remote
    // two days but believable, so it stays.
    const struct {
        const char* End;
        bool HasExtraDuration;
        double Left;
    } cases[] = {
        {"32000000000", false, 172800}, {"32000000000", true, 172800 + 259200}, {"1806307200", false, 28 * 86400}};
    for (const auto& c : cases) {
        // Written again for each case, because the game of the case before has saved its own
        // values.
        BeginSeason();
        Store(data.Path).SetText("BattlePass.FarmPass_1.End", c.End);
        Store(data.Path).SetInt("FarmPass_1_ExtraDurationIapPurchased", c.HasExtraDuration);
        TestGame game(data.Path);
        StartGame(game);
        // The 60 seconds of tolerance cover the start of the game and the frames that StartGame
        // runs.
        EXPECT_NEAR(FarmPass().Get<BattlePassCountdown>().Value, c.Left, 60);
        // The mended end must also reach the save, or the next start would have to mend it anew.
        EXPECT_EQ(The<Store>().GetText("BattlePass.FarmPass_1.End"),
                  std::to_string(FarmPass().Get<BattlePassPlayerEndDate>().Value));
    }
}

TEST_F(FarmPassPlay, AClockThatWasSetBackKeepsTheEndDate) {
    BeginSeason();
    // Start and end are 172800 seconds apart but both lie years ahead of the clock. The countdown
    // shows the full two days and not the years until the end, and the saved end stays as it is.
    Store(data.Path).SetText("BattlePass.FarmPass_1.Start", "1900000000");
    Store(data.Path).SetText("BattlePass.FarmPass_1.End", "1900172800");
    TestGame game(data.Path);
    StartGame(game);
    EXPECT_NEAR(FarmPass().Get<BattlePassCountdown>().Value, 172800, 60);
    EXPECT_EQ(The<Store>().GetText("BattlePass.FarmPass_1.End"), "1900172800");
}

// As after a night in which the device slept.
TEST_F(FarmPassPlay, ASeasonEndsUnderAGameWhoseClockJumps) {
    BeginSeason(2);
    // The screen counts as not yet seen, so the button opens the intro popup, which is still open
    // when the clock jumps.
    Store(data.Path).SetInt("FarmPass_1_WasMainScreenSeenKey", 0);
    // 9:00 on 3 March is an hour past the end, so the last chance begins. Back on 2 March the
    // season runs again. On 5 March 7:00 and 9:00 lie on either side of the end of the last chance
    // at 8:00, and only the second brings season 2.
    EXPECT_TRUE(PlayAt("01T09", R"(
        go-on
        go-home
        tap OpenBattlePass
        wait-for FarmPassIntroPopup
        set-clock 2027-03-03T09:00:00
        tap BattlePassReachedRewardsPopup/Close
        expect pass.lastChance true
        set-clock 2027-03-02T09:00:00
        wait 1
        expect pass.lastChance false
        set-clock 2027-03-05T07:00:00
        wait 1
        expect pass.id FarmPass_1
        set-clock 2027-03-05T09:00:00
        wait 1
        expect pass.id FarmPass_2)"));
}

TEST_F(FarmPassPlay, ASeasonThatBeganWithTheClockAheadDoesNotReturnOnItsDates) {
    BeginSeason();
    std::string script = "go-on\n";
    // Seven days, one at a time, all before the saved start. They are more than the two days of
    // the season and the two of its last chance, so season 1 ends although the clock never reached
    // its dates.
    for (int day = 10; day <= 16; ++day) script += fmt::format("set-clock 2027-02-{}T09:00:00\nwait 1\n", day);
    // The clock now stands inside the dates first saved for season 1, which must not bring it
    // back.
    EXPECT_TRUE(PlayScript(script + R"(
        set-clock 2027-03-01T09:00:00
        wait 1
        expect pass.id FarmPass_2
        cheat Trovara "Collect one"
        go-on
        buy pass_golden_ticket
        wait 3
        quit)",
                           data.Path));
    // Puts the old dates of season 1 back beside the running season 2. The ticket was bought in
    // season 2, so finding it shows that the later of the two was chosen.
    BeginSeason();  // older saves may have two seasons at the same time
    EXPECT_TRUE(PlayAt("01T10", "go-on\nexpect pass.goldenTicket true"));
}

TEST_F(FarmPassPlay, ASaveBeforeTheFirstFrameKeepsTheSeasonRunning) {
    TestGame game(data.Path);
    StartGame(game);
    Game().Replace(TotalCollectedItemsInAllMaps{200});
    TryStart(FarmPass());
    // One frame is all the game gets to save that the pass is active.
    RunFrames(game, 1);

    // Builds season 1 again from the store, much as a restart would, without a further frame in
    // between.
    DestroyBattlePass(FarmPass());
    SetUpBattlePass(CreateBattlePassEntity(Config<AuthoredFarmBattlePassConfig>(), 1));
    EXPECT_EQ(The<Store>().GetInt("BattlePass.FarmPass_1.WasActiveLastSession"), 1);
}

TEST_F(FarmPassPlay, ATicketIsNotWastedOnASeasonWhoseGiftsAreAllClaimed) {
    BeginSeason();
    // All gifts are bought first, so the ticket that follows would open nothing in this season. It
    // has to wait, and the second run finds it in season 2.
    EXPECT_TRUE(PlayAt("01T09", R"(
        go-on
        buy pass_all_rewards
        wait 3
        go-on
        buy pass_golden_ticket
        wait 3
        expect pass.goldenTicket false
        quit)"));
    EXPECT_TRUE(PlayAt("09T09", R"(
        go-on
        cheat Trovara "Collect one"
        go-on
        expect pass.id FarmPass_2
        expect pass.goldenTicket true)"));
}

// A pass beside the Farm pass, with what that does not use.
struct SecondPass {
    SecondPass() {
        Theme.GoldenTicketEnabled = false;
        Rules.ThemeConfig = {"Second", &Theme};
        Rules.BattlePassSettingsConfiguration.EventId = "Second";
        auto& levels = Rules.BattlePassSettingsConfiguration.BattlePassInstanceLevelConfigurations;
        levels.resize(3);
        // exchange hands out the old cost and raises it by 100, so the levels cost 100, 200 and
        // 300 tokens, 600 together.
        for (int cost = 100; auto& level : levels) level.LevelUpCost = std::exchange(cost, cost + 100);
        Rules.DurationSeconds = 3600;
        Rules.StartOnCompletedLevels = true;
        Rules.BattlePassStartLevel = 3;
    }

    ITrovaraBattlePassConfig Rules = Config<AuthoredFarmBattlePassConfig>();
    // Declared after Rules, because it starts from the theme that Rules refers to; members are
    // initialised in the order of their declaration. The constructor's body then points Rules at
    // this copy.
    FarmPassThemeConfiguration Theme = dynamic_cast<const FarmPassThemeConfiguration&>(*Rules.ThemeConfig);
};

TEST_F(FarmPassPlay, ASecondPassHasItsOwnRules) {
    EnableVideos(data.Path);
    std::optional<SecondPass> second;  // outlives the game, whose entities point at it
    TestGame game(data.Path);
    StartGame(game);
    // Built only now, since it copies the config of the running game. The optional allows this
    // while its declaration above the game keeps it alive longer.
    second.emplace();
    GameContext& world = Game();
    Clock& clock = The<Clock>();
    clock.SetDeviceTime(FromUnixSeconds(1803888000));  // 1 March 2027
    second->Rules.HasLimitedDateRange = true;
    second->Rules.StartDate = "03/02/2027";
    second->Rules.EndDate = "03/04/2027";

    BattlePassLevelFeature levelModule;
    // Runs the level module by hand, so that it sees the new count at once, and then one frame for
    // the pass to react.
    const auto completeLevels = [&](int count) {
        world.Replace(CompletedLevels{count});
        levelModule.Execute();
        RunFrames(game, 1);
    };
    const BattlePassEntity pass = CreateBattlePassEntity(second->Rules);
    SetUpBattlePass(pass);
    // Two completed levels put the player on level 3, the start level. Only the date, a day too
    // early, holds the pass back here.
    completeLevels(2);
    EXPECT_FALSE(pass.Has<BattlePassActive>()) << "before its first day";
    clock.SetDeviceTime(clock.UtcNow() + 24h);
    completeLevels(1);
    EXPECT_FALSE(pass.Has<BattlePassActive>()) << "below its level";
    // Sets the common start of all rounds 150 minutes back. With rounds of 60 minutes two are over
    // and the third is 30 minutes old, which leaves the 1800 seconds expected below.
    pass.Add(BattlePassUniversalTimerEpoch{clock.UtcNow() - 150min});
    completeLevels(2);
    ASSERT_TRUE(pass.Has<BattlePassActive>());
    EXPECT_NEAR(pass.Get<BattlePassCountdown>().Value, 1800, 1);
    EXPECT_FALSE(FarmPass().Has<BattlePassActive>());

    The<ModalService>().CloseAllPopups();
    RunFrames(game, 30);
    // The entity exists only while the module runs once, so the start of the level is seen a
    // single time.
    const GameEntity levelStart = world.Create(StartLevel{2});
    levelModule.Execute();
    levelStart.Destroy();
    RunFrames(game, 30);
    EXPECT_TRUE(The<ModalService>().HasPopup<BattlePassIntroPopup>());
    The<ModalService>().CloseAllPopups();

    // The booster multiplies received tokens but not a direct grant; both make one award.
    std::vector<BattlePassTokenAwardLevelStep> steps;
    Subscriptions listeners;
    listeners.On<Added<BattlePassTokensAwarded>>(
        pass, [&](const BattlePassTokensAwarded& award) { steps = award.AwardLevelSteps; });
    std::string received;
    const Connection tracking =
        The<Tracking>().AnalyticsEventLogged.Connect([&](std::string_view name, const FendralParameters& parameters) {
            if (name == "currency_receive") received = ToJoinString(parameters);
        });
    pass.Replace(BattlePassTokensBooster{2});
    // The booster makes 400 of the 200, and the 50 come on top: 450 tokens. They fill level 0 with
    // 100 and level 1 with 200, and leave 150 of 300 in level 2, which gives the three steps
    // below. The tracked amount is 400, without the direct grant.
    CreateTokensReceivedEntity(second->Rules, 200, "quest", 1);
    AddBattlePassTokens("Second", 50);
    RunFrames(game, 1);
    EXPECT_EQ(steps, (decltype(steps){{0, 100, 0, 3, 1}, {0, 200, 1, 3, 2}, {0, 150, 2, 3, 2}}));
    EXPECT_EQ(received,
              "currency_type: battle_pass_tokens, level: 2, level_tokens: 300, currency: Second_Token, location: "
              "quest, amount: 400, boosters: token_multiplier_iap");
    // Level 2 stands at 150 of 300, so only 150 of these 200 fit. The total stops at 600, the cost
    // of all three levels.
    AddBattlePassTokens("Second", 200);
    RunFrames(game, 1);
    EXPECT_EQ(steps, (decltype(steps){{150, 300, 2, 3, 3}}));
    EXPECT_EQ(GetTotalTokensAmount(pass), 600);
    EXPECT_EQ(GetTotalTokensAmount(FarmPass()), 0);

    // Without a ticket on sale, a golden gift costs a video.
    ShowMainScreen(pass, "test");
    RunFrames(game, 60);
    auto* track = ViewOf<BattlePassMainScreenView>(The<ModalService>().GetTopModalEntity());
    ASSERT_TRUE(track);
    const int held = HeldAmount(ConsumableType::MagnifyingGlass);
    const Widget tile = track->Reveal(BattlePassRewardTrackType::Premium, 1);
    RunFrames(game, 2);
    // Press and release at the same point make a tap. The tile's centre is in the canvas's own
    // units, so it is turned into screen units first.
    The<Input>().Press(0, track->OwnCanvas().ToScreen(tile.Centre()));
    The<Input>().Release(0, track->OwnCanvas().ToScreen(tile.Centre()));
    // The gift is claimed only after the video has played, so frames run until the state changes.
    EXPECT_TRUE(game.RunUntil([] { return IsRewardClaimed(GetPremiumRewards("Second")[1]); }));
    EXPECT_EQ(The<AdService>().TotalRewardedVideos(), 1);
    EXPECT_EQ(HeldAmount(ConsumableType::MagnifyingGlass), held + 3);
}

TEST_F(FarmPassPlay, TheLastChanceStandsStillWhileMoreDaysAreOffered) {
    BeginSeason();
    TestGame game(data.Path);
    StartGame(game);
    The<Clock>().SetDeviceTime(FromUnixSeconds(1804230000));  // an hour before its end
    const auto secondsLeftAfter = [&game](int frames) {
        RunFrames(game, frames);
        return FarmPass().Get<BattlePassCountdown>().Value;
    };
    // The 600 frames are ten seconds of game time, which take the hour from 3600 to 3590.
    EXPECT_NEAR(secondsLeftAfter(600), 3590, 2);
    ShowExtraDurationPopup(FarmPass());
    // Read a second after the popup was opened, when the countdown has stopped; the next 600
    // frames must not change it at all.
    const double left = secondsLeftAfter(60);
    EXPECT_EQ(secondsLeftAfter(600), left);
    The<ModalService>().CloseAllPopups();
    // The countdown goes on from where it stood: 120 frames take two seconds, not the time that
    // the popup was open.
    EXPECT_NEAR(secondsLeftAfter(120), left, 3);
}

TEST_F(FarmPassPlay, AKillDuringTheOfferOfMoreDaysStopsNothing) {
    BeginSeason();
    // The game is killed while the popup holds the countdown still. If that hold outlived the
    // kill, season 1 would still be there at 9:00 on 5 March, an hour after the end of its last
    // chance.
    ASSERT_TRUE(PlayAndKill(R"(set-clock 2027-03-03T09:00:00
        go-on
        go-home
        wait-for FarmPassExtraDurationPopup
        wait 2)",
                            data.Path));
    EXPECT_TRUE(PlayAt("05T09", "wait-for \"Trovara MainMenu\"\nwait 1\nexpect pass.id FarmPass_2"));
}

TEST_F(FarmPassPlay, WithoutALastChanceTheExtraDaysStayOnSaleUntilTheirPopupCloses) {
    std::optional<SecondPass> second;
    TestGame game(data.Path);
    StartGame(game);
    second.emplace();
    second->Rules.LastChanceEnabled = false;
    const BattlePassEntity pass = CreateBattlePassEntity(second->Rules);
    SetUpBattlePass(pass);
    const auto now = static_cast<std::int64_t>(UnixSeconds(The<Clock>().UtcNow()));
    // Writes a season of 3600 seconds that ended ten seconds ago straight onto the entity, without
    // waiting or moving the clock. The countdown and the active flag have to agree with these
    // dates.
    pass.Replace(BattlePassPlayerStartDate{now - 3610});
    pass.Replace(BattlePassPlayerEndDate{now - 10});
    pass.Replace(BattlePassCountdown{0});
    pass.Set<BattlePassActive>(true);
    RunFrames(game, 2);
    ShowExtraDurationPopup(pass);
    RunFrames(game, 120);
    // With no last chance to follow, the end would make the pass inactive at once, but the open
    // offer holds it for these two seconds.
    EXPECT_TRUE(pass.Has<BattlePassActive>());
    The<ModalService>().CloseAllPopups();
    RunFrames(game, 120);
    EXPECT_FALSE(pass.Has<BattlePassActive>());
}

TEST_F(FarmPassPlay, TheContentCheckNamesEachMistake) {
    TestGame game(data.Path);
    StartGame(game);
    // Each change below makes one mistake, and each mistake must give one line. The whole text is
    // compared, so a further message or another order fails as well.
    SecondPass broken;
    auto& levels = broken.Rules.BattlePassSettingsConfiguration.BattlePassInstanceLevelConfigurations;
    levels.resize(2);
    levels[0].LevelUpCost = 0;
    levels[1].FreeBattlePassRewardConfiguration = {};
    // Takes away the display asset for coins, which the free gift of level 0 needs.
    broken.Theme.RewardsData.erase(broken.Theme.RewardsData.begin());
    ProductData unsold;
    unsold.Id = "unsold";
    // Refers to a local product that no store item lists. It is declared before the check and
    // lives until the end of the test, as the reference needs.
    broken.Theme.GoldenTicketIap = {"unsold", &unsold};

    Problems problems;
    CheckBattlePass(broken.Rules, "", problems);
    EXPECT_EQ(
        problems.Text(),
        "level 0 costs less than 1 token\n"
        "the free reward of level 0 is a CoinsBattlePassRewardConfiguration, for which the theme has no display asset\n"
        "the free reward of level 1 is missing\n"
        "the product 'unsold' is not among the store's items in Iap.json");
}

}  // namespace
