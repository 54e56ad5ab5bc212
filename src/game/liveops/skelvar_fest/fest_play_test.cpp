/*
 * Tests the races from three sides: scripts that play the whole game, calls to the service
 * functions in a running game, and races simulated without frames. The scripts follow the money:
 * the player starts with 100 coins, the race costs 10 and first place pays 30, so 90 means a fee
 * taken, 100 a fee returned and 120 a prize paid. Tests that start the game twice afterwards check
 * that a debt is settled once.
 */
#include <gtest/gtest.h>

#include <set>

#include "app/data/user_data.h"
#include "base/math/random.h"
#include "game/liveops/skelvar_fest/fest_events.h"
#include "game/liveops/skelvar_fest/fest_race.h"
#include "game/liveops/skelvar_fest/fest_service.h"
#include "testing/play_script.h"
#include "testing/test_game.h"

using namespace SkelvarFestService;

namespace {

class Fest : public PlayerTest {
protected:
    void StartUnlocked() {
        game.emplace(folder.Path);
        ASSERT_TRUE(game->RunUntilPlaying());
        SetUserDataIsSkelvarFestUnlocked(true);
    }

    std::optional<TestGame> game;
};

const std::string UnlockedAtHome = R"(
    go-on
    cheat "Skelvar Fest" UnlockSkelvarFest
    go-home
    wait 1
    drag 540 900 540 1600 0.3
    wait 1
)";
// Escape in the lobby must not cancel the race: nine seconds later it is expected to be running,
// with the fee taken.
const std::string Racing = UnlockedAtHome + R"(
    tap RaceButton
    wait-for PvpLobbyScreen
    key Escape
    wait-for-journal "trv_fest_start"
    wait 9
    expect fest.racing true
    expect player.coins 90
)";

// One race by the game's rules and content, without frames. The player's finds are `pace` seconds apart on average.
int SimulateRace(float pace, RandomService& luck) {
    const int goal = Settings().MaxItemCountPerMap;
    CreateAndGetDataForOpponents({});
    Game().Replace(SkelvarFestPlayerCollectedItem{.Rank = 1});
    // One turn is one second, and the opponents count before the player. With a pace of 8, the
    // waits lie between 2 and 14 seconds.
    for (float wait = pace * luck.Float(0.25f, 1.75f); !CountDownOpponents(goal);) {
        if (--wait > 0) continue;
        if (CountPlayerFinds(1, goal)) break;
        // Added to what is left instead of replacing it: a wait that ended at -0.4 makes the next
        // one of 8 last 7.6, so whole-second steps do not slow the player down.
        wait += pace * luck.Float(0.25f, 1.75f);
    }
    return Game().Get<SkelvarFestPlayerCollectedItem>().Rank;
}

}  // namespace

TEST_F(Fest, IsAnnouncedWonAndPaidOnce) {
    SetRemote({R"("SkelvarFest_UnlockAfterItemsCollectedCount": 1)"});
    // The find made on harbour before the race must still be the only one there afterwards, so
    // finds in a race do not count for the normal map.
    EXPECT_TRUE(Play(R"(
        go-on
        load-map harbour
        tap item any
        tap SkelvarFestAnnouncementPopupView/PlayButton
        wait 9
        expect map.total 12
        tap item any
        cheat Trovara "Collect all"
        wait-for-journal "place=1"
        expect fest.standings.0.found 12
        tap ContinueButton
        wait 2
        go-on
        wait-for "Trovara MainMenu"
        expect player.coins 120
        expect duel.players.0.id Player
        load-map harbour
        expect map.found 1
        quit
    )"));
    EXPECT_TRUE(Play("go-on\nexpect player.coins 120\nexpect fest.unlocked true"));
}

TEST_F(Fest, IsNotAnnouncedDuringADuel) {
    SetRemote({R"("SkelvarFest_UnlockAfterItemsCollectedCount": 1)"});
    // The find unlocks the race during the duel, but the announcement must wait until the player
    // is home again.
    EXPECT_TRUE(Play(R"(
        go-on
        go-home
        wait 1
        tap card duel-1
        tap ConfirmButton
        wait 11
        tap item any
        wait 1
        expect fest.unlocked true
        expect views.open.0 "Trovara GameUi"
        tap HomeButton
        tap HomeConfirmPopup/GoHome
        wait-for SkelvarFestAnnouncementPopupView
    )"));
}

TEST_F(Fest, PaysAPrizeThatWasNotClaimedAtTheNextStart) {
    ASSERT_TRUE(PlayAndKill(Racing + R"(
        cheat Trovara "Collect all"
        wait-for SkelvarFestRaceConcludedPopupView
        expect player.coins 90
    )",
                            folder.Path));
    // The second start would show 150 if the payment did not clear the debt.
    for (int start = 0; start < 2; ++start) EXPECT_TRUE(Play("go-on\nexpect player.coins 120"));
}

TEST_F(Fest, ReturnsTheFeeOfARaceThatAKillCutShort) {
    ASSERT_TRUE(PlayAndKill(Racing, folder.Path));
    for (int start = 0; start < 2; ++start) EXPECT_TRUE(Play("go-on\nexpect player.coins 100"));
}

TEST_F(Fest, KeepsTheFeeOfARaceThatThePlayerLeavesByClosingTheGame) {
    // Unlike a kill, quit runs TearDown, which forfeits the fee.
    ASSERT_TRUE(Play(Racing + "quit"));
    EXPECT_TRUE(Play("go-on\nexpect player.coins 90"));
}

TEST_F(Fest, IsLostWithoutAPrize) {
    // With a goal of 1 the first opponent to find something ends the race. Opponents who have 0
    // like the player are placed ahead on a tie, so the player is last of six, at index 5.
    SetRemote({R"("SkelvarFest_MaxItemCountPerMap": 1, "SkelvarFest_RankRewardsMultipliers": "3")"});
    EXPECT_TRUE(Play(UnlockedAtHome + R"(
        tap RaceButton
        wait-for SkelvarFestRaceConcludedPopupView
        expect fest.standings.5.id Player
        key Escape
        go-on
        wait-for "Trovara MainMenu"
        expect player.coins 90
    )"));
}

TEST_F(Fest, LeavingKeepsTheFeeAndTooFewCoinsLeadToTheStore) {
    // The hour of pause must not give the opponents any finds. Later, 15 coins are too few for the
    // card that the drag brings up, so the tap opens the store and takes nothing.
    EXPECT_TRUE(Play(Racing + R"(
        pause 3600
        wait 1
        expect fest.standings.0.found 0
        tap HomeButton
        tap HomeConfirmPopup/GoHome
        wait-for "Trovara MainMenu"
        expect fest.racing false
        expect player.coins 90
        cheat Currency.Coins "Coins balance" 15
        wait 1
        drag 900 520 300 520 0.3
        wait 1
        tap 820 745
        wait 1
        expect home.tab Store
        expect player.coins 15
    )"));
}

TEST_F(Fest, ALobbyThatIsClosedReturnsTheFee) {
    // If closing the lobby kept the fee, the second entry would leave 80 coins.
    EXPECT_TRUE(Play(UnlockedAtHome + R"(
        tap RaceButton
        wait-for PvpLobbyScreen
        close PvpLobbyScreen
        wait 8
        expect views.open.0 "Trovara MainMenu"
        tap RaceButton
        wait-for PvpLobbyScreen
        expect player.coins 90
    )"));
}

TEST_F(Fest, FeesAndPrizesFollowTheirLists) {
    SetRemote({R"("SkelvarFest_TierEntryCoinCosts": "100,, 500", "SkelvarFest_RankRewardsMultipliers": "5,1.5,2")"});
    StartUnlocked();
    EXPECT_EQ(GetTierCount(), 3);
    struct Case {
        int Tier, Rank, Coins;
    };
    // Tier 7 is read as the last one, giving 500 x 2; the empty fee and the multiplier 1.5 count
    // as 0; rank 0 is read as the first, and rank 6 uses the last multiplier.
    for (const Case& c : {Case{0, 1, 500}, {0, 0, 500}, {1, 1, 0}, {2, 2, 0}, {7, 3, 1000}, {0, 6, 200}}) {
        EXPECT_EQ(GetCoinRewardForTierAndRank(c.Tier, c.Rank), c.Coins) << c.Tier << ", " << c.Rank;
    }
    Game().Replace(SkelvarFestBeingPlayed{*GetEventForTier(0)});
    // RecordPrize stops at the winning places, so fourth place gets 0 where the list alone would
    // give 200.
    for (const auto& [rank, coins] : {std::pair{1, 500}, {3, 200}, {4, 0}}) {
        Game().Replace(SkelvarFestPlayerCollectedItem{.Rank = rank});
        EXPECT_EQ(RecordPrize(), coins) << "place " << rank;
    }
}

TEST_F(Fest, EventsDifferAndAreReplacedWhenTheyEndOrAreUnreadable) {
    StartUnlocked();
    for (int day = 0; day < 20; ++day) {
        const std::vector<SkelvarFestEventData> events = GetAvailableEvents(true);
        std::set<int> maps, themes, colors;
        for (const SkelvarFestEventData& event : events) {
            maps.insert(event.MapConfigIndex);
            themes.insert(event.ItemConfigIndex);
            colors.insert(event.EventColorIndex);
            EXPECT_EQ(event.EventEndDateTicks % 86'400'000, 0);
        }
        EXPECT_EQ(maps.size() + themes.size() + colors.size(), 9);

        // At the very moment of its end an event is over, so a whole new day must be left.
        The<Clock>().SetDeviceTime(events[0].EventEndDateTime());
        const SkelvarFestEventData next = *GetEventForTier(0);
        EXPECT_EQ(CalculateTimeLeftForEvent(next), std::chrono::days(1));
        EXPECT_FALSE(maps.contains(next.MapConfigIndex) || themes.contains(next.ItemConfigIndex) ||
                     colors.contains(next.EventColorIndex));
    }
    The<Clock>().SetDeviceTime(The<Clock>().LocalNow() - std::chrono::days(365));
    EXPECT_LE(CalculateTimeLeftForEvent(*GetEventForTier(0)), std::chrono::days(1));
    The<UserData>().SetText("SkelvarFest.v3.EventInProgress.1", "{broken");
    EXPECT_TRUE(GetEventForTier(1));
}

TEST_F(Fest, MoreTiersThanThemesStillGetEvents) {
    SetRemote({R"("SkelvarFest_TierEntryCoinCosts": "1,2,3,4,5,6,7,8")"});
    StartUnlocked();
    EXPECT_EQ(GetAvailableEvents(true).size(), 8);
}

TEST_F(Fest, IsFairForSlowUsualAndQuickPlayers) {
    StartUnlocked();
    struct Case {
        float SecondsForAFind;
        int LeastPrizes, LeastWins, MostWins;  // of 100
    };
    for (const Case& c : {Case{16, 20, 5, 40}, {8, 50, 45, 80}, {4.5f, 90, 90, 100}}) {
        int places[SkelvarFestOpponentCount + 1] = {};
        for (int seed = 1; seed <= 100; ++seed) {
            // Fixed seeds repeat the same 100 races on each run, and a separate generator keeps
            // the player's draws out of the opponents' sequence.
            The<RandomServices>().Game = RandomService(seed * 7919);
            RandomService luck(seed * 104729);
            ++places[SimulateRace(c.SecondsForAFind, luck) - 1];
        }
        std::printf("a find every %g s: first %d, second %d, third %d of 100\n", c.SecondsForAFind, places[0],
                    places[1], places[2]);
        EXPECT_GE(places[0] + places[1] + places[2], c.LeastPrizes);
        EXPECT_GE(places[0], c.LeastWins);
        EXPECT_LE(places[0], c.MostWins);
    }
}
