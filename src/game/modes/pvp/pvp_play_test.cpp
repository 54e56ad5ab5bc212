/*
 * Plays duels through the whole game with scripts, and plays them again as bare rules without
 * frames to measure how often a player of a given pace wins. The scripted tests share a few text
 * fragments that lead from home to the lobby, to a running stage and to its result. Several of
 * them kill the game in the middle and start it again on the same folder, so that only saved data
 * carries over. The weekend tests move the clock in the script, and the last test checks the
 * weekend's window by itself.
 */
#include <gtest/gtest.h>

#include "base/core/log.h"
#include "base/math/random.h"
#include "base/text/text.h"
#include "engine/device/device.h"
#include "engine/script/script_player.h"
#include "game/modes/pvp/pvp_service.h"
#include "game/modes/pvp/pvp_weekend.h"
#include "testing/play_script.h"
#include "testing/test_game.h"

using namespace PvpService;

namespace {

// Text that cannot be parsed is reported as a failed expectation, but the test goes on with a
// default time.
DateTime At(std::string_view text) {
    DateTime time;
    EXPECT_TRUE(FromText(text, time)) << text;
    return time;
}

const std::string FromHomeToLobby = R"(
    go-on
    go-home
    wait 1
    tap card duel-1
    tap ConfirmButton
    wait-for PvpLobbyScreen
)";
// The ten seconds cover the search for opponents and the loading of the map, after which the first
// stage must already be collecting.
const std::string FromHomeToStage = FromHomeToLobby + R"(
    wait 10
    expect duel.state Collecting
)";
const std::string WinStage = R"(
    cheat Trovara "Collect all"
    wait-for PvpStageCompletedPopupView
)";

class Duel : public PlayerTest {
protected:
    // Wins the last cup of the first weekend of 2027, whose chest then waits. The weekend ends during the match. The
    // next start pays the match's prize.
    void WinWeekendAndKill() const {
        // With a single opponent the first stage is also the last, so one WinStage wins the whole
        // match.
        SetRemote({R"("TrovaraPvp_OpponentCount": 1, "TrovaraPvp_PvpWeekendRequiredItemsToEnable": 0,
                      "TrovaraPvp_PvpWeekendStartEndDaysOfWeek": "6;0:7;24")"});
        // The cheat leaves one cup of five to win, and the match brings it. The window ends on
        // Sunday at 24:00, so the clock set to Monday at 00:00 in the middle of the match is just
        // past it.
        ASSERT_TRUE(PlayAndKill(R"(
            go-on
            go-home
            set-clock 2027-01-02T12:00:00
            load-map harbour
            tap item any
            wait-for PvpWeekendEnabledPopupView
            cheat Pvp CollectPvpWeekendTrophiesExceptOne
            tap PvpWeekendEnabledPopupView/PlayButton
            tap ConfirmButton
            wait 7
            expect duel.weekend.freeEntry false
            set-clock 2027-01-04T00:00:00
            tap item any
        )" + WinStage + "expect duel.weekend.cups 5",
                                folder.Path));
    }
};

// One match by the game's rules and content, without frames. The player's finds are `pace` seconds apart on average.
bool SimulateMatch(float pace, RandomService& luck) {
    // Removes the previous match's stage and the player's elimination mark, so that stages count
    // from 1 again and an early loss does not carry over.
    ClearMatch();
    const std::vector<GameEntity> opponents = CreateRandomOpponents();
    const GameEntity player = GetPlayerEntity();
    for (;;) {
        BeginStage(GetRandomQuestCountForStage());
        // The first wait lies between a quarter and seven quarters of the pace, which averages to
        // the pace itself. A pace of 8 gives 2 to 14 seconds. Each pass of the loop stands for one
        // second.
        for (float wait = pace * luck.Float(0.25f, 1.75f);
             std::ranges::none_of(GetAllPvpPlayers(), HasReachedTarget);) {
            CountDownOpponents();
            // A request is only a mark. It has to be turned into a score here, or the opponent
            // would never draw a new wait.
            for (const GameEntity opponent : opponents) {
                if (opponent.Has<PvpScoreIncreaseRequest>()) Score(opponent);
            }
            // A wait of 3.4 becomes 2.4, 1.4, 0.4 and then -0.6, so the find falls in the fourth
            // second. The remainder of -0.6 is carried into the next wait by the addition below,
            // which keeps the average at the pace.
            if (--wait > 0) continue;
            Score(player);
            wait += pace * luck.Float(0.25f, 1.75f);
        }
        // Asked before the loser is marked. Three opponents give three stages, with 3, 2 and 1 of
        // them left. Marking first would end the match a stage early.
        if (IsLastStage()) return HasPlayerWon();
        StageLoser().Add(PvpPlayerEliminatedAtStage{Stage().StageIndex});
        if (player.Has<PvpPlayerEliminatedAtStage>()) return false;
    }
}

}  // namespace

// The journal shows the results in turn: next_stage while somebody else drops out, complete after
// the last stage, and exit on leaving.
TEST_F(Duel, IsWonInThreeStagesAndPaysForItsVideo) {
    EXPECT_TRUE(Play(FromHomeToStage + WinStage + R"(
        expect duel.state Elimination
        expect duel.players.0.id Player
        expect duel.players.3.eliminatedAt 1
        wait 9
        expect duel.stage 2
    )" + WinStage + R"(
        wait 9
    )" + WinStage + R"(
        expect duel.state LevelEnd
        expect duel.cups 1
        tap ClaimPrizeButton
        wait-for "Trovara MainMenu"
        wait-for-journal "result=next_stage"
        wait-for-journal "result=complete"
        wait-for-journal "result=exit"
        expect player.coins 140
        expect duel.state Inactive
        expect duel.matches 1
        load-map park
        expect map.found 0
    )"));
}

// The game is killed half a second after the win, before the prize is claimed, and the next start
// has already paid it. The second win is declined with NotNowButton, so the coins stay at 140.
TEST_F(Duel, ThePrizeIsLostOnlyIfThePlayerDeclinesIt) {
    SetRemote({R"("TrovaraPvp_OpponentCount": 1)"});
    ASSERT_TRUE(PlayAndKill(FromHomeToStage + "cheat Trovara \"Collect all\"\nwait 0.5", folder.Path));
    EXPECT_TRUE(Play(R"(
        go-on
        expect player.coins 140
        go-home
        wait 1
        tap card duel-1
        wait-for "Trovara GameUi"
        wait 5
    )" + WinStage + R"(
        wait 1
        tap NotNowButton
        wait-for "Trovara MainMenu"
        expect player.coins 140
    )"));
}

TEST_F(Duel, IsLostPlayedAgainAndLeft) {
    SetRemote({R"("TrovaraPvp_OpponentCount": 1)"});
    std::string opponentWins;
    // There is only one opponent, so all seven finds go to the same one and bring it to the target
    // while the player has none.
    for (int i = 0; i < 7; ++i) opponentWins += "cheat Pvp CollectOneItemForAnAI\nwait 0.05\n";
    EXPECT_TRUE(Play(FromHomeToStage + opponentWins + R"(
        tap PlayAgainButton
        tap EditProfileButton
        type PlayerNameInputField Otter
        tap ConfirmButton
        wait 7
        expect duel.state Collecting
        expect duel.stage 1
        expect duel.matches 2
        expect duel.cups 0
        expect duel.players.0.name Otter
        pause 3600
        wait 1
        expect duel.players.0.found 0
        tap HomeButton
        tap HomeConfirmPopup/GoHome
        wait-for "Trovara MainMenu"
        expect duel.state Inactive
        wait 1
        tap card duel-1
        wait-for PvpLobbyScreen
        key Escape
        wait 5
        expect views.open.0 "Trovara MainMenu"
        tap card duel-1
        wait-for "Trovara GameUi"
        wait 5
    )" + opponentWins +
                     R"(
        wait-for PvpStageCompletedPopupView
        key Escape
        wait-for "Trovara MainMenu"
        wait 1
        tap card duel-1
        wait-for "Trovara GameUi"
        wait 5
    )" + opponentWins +
                     R"(
        tap PlayAgainButton
        wait-for PvpLobbyScreen
        key Escape
        wait-for "Trovara MainMenu"
    )"));
}

TEST_F(Duel, OpponentsRestWhileAnotherWindowIsInFront) {
    // The test builds the game and the script player itself because its script needs a command of
    // its own, which Play does not take.
    TestGame game(folder.Path);
    const std::string script = FromHomeToLobby + R"(
        look-away
        wait 35
        expect duel.state Collecting
        expect duel.players.0.found 0
    )";
    ScriptPlayer player(game.Runs, ParseScript(script, "script"), folder.Path);
    AddAllCommands(player);
    // The window loses focus while the lobby is open. The match must still load and reach
    // Collecting, but 35 seconds later nobody may have found anything.
    player.AddCommand("look-away", [](ScriptCall&) {
        The<Device>().IsInFront = false;
        return true;
    });
    EXPECT_EQ(game.Runs.Run(), 0);
}

// The weekend is over when the game starts again, yet its chest still opens. Loading the map once
// more must leave the coins at 340, which shows that the chest is not paid twice.
TEST_F(Duel, WeekendChestIsPaidOnceAlsoAfterAKill) {
    WinWeekendAndKill();
    EXPECT_TRUE(Play(R"(
        wait-for GenericChestPopupView
        expect duel.cups 1
        wait 2
        key Escape
        wait 3
        expect player.coins 340
        load-map harbour
        wait 1
        expect player.coins 340
    )"));
}

// The restart happens a week later, inside the next window. The old chest is paid first, and the
// new weekend must still begin with no cups and its own chest uncollected. Moving the clock to
// Monday then ends that window while its popup is open.
TEST_F(Duel, AChestOfLastWeekendLeavesThisOneItsOwn) {
    WinWeekendAndKill();
    EXPECT_TRUE(Play(R"(
        set-clock 2027-01-09T12:00:00
        load-map harbour
        wait-for GenericChestPopupView
        wait 2
        key Escape
        wait 3
        expect player.coins 340
        expect duel.weekend.cups 0
        expect duel.weekend.chestCollected false
        tap item any
        wait-for PvpWeekendEnabledPopupView
        set-clock 2027-01-11T08:00:00
        wait-for "Trovara GameUi"  # the popup has closed with its weekend
    )"));
}

TEST_F(Duel, AClockThatIsWrongForAMomentLeavesTheWeekendItsCups) {
    // The window runs from Wednesday to Sunday, so the Saturdays below lie inside it and the
    // Tuesday lies outside.
    SetRemote({R"("TrovaraPvp_PvpWeekendRequiredItemsToEnable": 0,
                  "TrovaraPvp_PvpWeekendStartEndDaysOfWeek": "3;0:7;24")"});
    std::string script = R"(
        go-on
        go-home
        set-clock 2027-01-02T12:00:00
        load-map harbour
        tap item any
        wait-for PvpWeekendEnabledPopupView
        close PvpWeekendEnabledPopupView
        cheat Pvp CollectPvpWeekendTrophiesExceptOne
    )";
    // Three Saturdays, years back, months back and weeks ahead. Each counts as a weekend of its
    // own and is announced, but must not wipe the four cups won on 2 January. Back on 3 January
    // they are there again, without another announcement.
    for (const char* wrongWeekend : {"2020-01-04", "2026-06-06", "2027-02-06"}) {
        script += fmt::format("set-clock {}T12:00:00", wrongWeekend) + R"(
            cheat Trovara "Collect one"
            wait-for PvpWeekendEnabledPopupView
            close PvpWeekendEnabledPopupView
        )";
    }
    EXPECT_TRUE(Play(script + R"(
        expect duel.weekend.cups 0
        set-clock 2027-02-09T12:00:00  # a Tuesday
        cheat Trovara "Collect one"
        wait 3
        set-clock 2027-01-03T12:00:00
        cheat Trovara "Collect one"
        wait 3
        expect duel.weekend.cups 4
        expect views.open.0 "Trovara GameUi"
        set-clock 2027-01-06T10:00:00  # the next event, less than three days later
        cheat Trovara "Collect one"
        wait-for PvpWeekendEnabledPopupView
        expect duel.weekend.cups 0
    )"));
}

// With the count set to 1 the first find opens the announcement, and its button leads away from
// the map to the main menu.
TEST_F(Duel, IsAnnouncedAfterEnoughFinds) {
    SetRemote({R"("TrovaraPvp_PvpAnnouncementCollectCount": 1)"});
    EXPECT_TRUE(Play(R"(
        go-on
        load-map harbour
        tap item any
        tap PvpSurfacingPopupView/PlayButton
        wait-for-journal "play_pvp"
        wait-for "Trovara MainMenu"
    )"));
}

TEST_F(Duel, IsFairForSlowUsualAndQuickPlayers) {
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    // Each find and each new wait is logged at the Info level, which would flood the output over
    // 1200 duels.
    SetLogLevel(LogLevel::Warn);
    struct Case {
        float SecondsForAFind;
        int LeastWins, MostWins;  // of 300
    };
    // Whoever sleeps is eliminated in the first stage, which must not count in the next duel.
    for (const Case& c : {Case{600, 0, 0}, {16, 150, 210}, {8, 230, 285}, {4.5f, 270, 298}}) {
        int wins = 0;
        for (int seed = 1; seed <= 300; ++seed) {
            // The game's own generator decides opponents, targets and idle times, while luck
            // decides only the player's waits. Both are seeded from the loop's number, so a run
            // gives the same count each time.
            The<RandomServices>().Game = RandomService(seed * 7919);
            RandomService luck(seed * 104729);
            wins += SimulateMatch(c.SecondsForAFind, luck);
        }
        std::printf("a find every %g s wins %d of 300 duels\n", c.SecondsForAFind, wins);
        EXPECT_GE(wins, c.LeastWins);
        EXPECT_LE(wins, c.MostWins);
    }
    // The level applies to the whole process, so it is set back for the tests that follow.
    SetLogLevel(LogLevel::Info);
}

// A window reads as day;hour:day;hour with Monday as day 1. Its start belongs to it and its end
// does not: "5;18:7;24" opens on Friday at 18:00 sharp and is closed on Monday at 00:00.
TEST(DuelWeekend, RunsInItsWindow) {
    struct Case {
        const char *Window, *Time;  // 1 January 2027 is a Friday
        bool IsInside;
    };
    const Case cases[] = {
        {"5;18:7;24", "2027-01-01T17:59:00", false}, {"5;18:7;24", "2027-01-01T18:00:00", true},
        {"5;18:7;24", "2027-01-02T03:00:00", true},  {"5;18:7;24", "2027-01-03T23:59:00", true},
        {"5;18:7;24", "2027-01-04T00:00:00", false}, {"6;10:6;14", "2027-01-02T13:59:00", true},
        {"6;10:6;14", "2027-01-02T14:00:00", false}, {"6;10:6;14", "2027-01-02T09:00:00", false},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(PvpWeekendEventData::Parse(c.Window, 0)->Contains(At(c.Time)), c.IsInside) << c.Window << c.Time;
    }
    // Among these are a window without an end, an hour that is not a number and a day beyond 7.
    // Parse must return nothing for them rather than a partial window.
    for (const char* bad : {"", "5;18", "5;x:7;24", "5;18:9;24"})
        EXPECT_FALSE(PvpWeekendEventData::Parse(bad, 0)) << bad;

    const PvpWeekendEventData weekend = *PvpWeekendEventData::Parse("5;18:7;24", 0);
    // From Friday 18:00 to Sunday 24:00 there are 54 hours, or 2 days and 6 hours. The time left
    // is one second short of that.
    EXPECT_EQ(ToText(weekend.TimeLeft(At("2027-01-01T18:00:00"))), "2.05:59:59");
}
