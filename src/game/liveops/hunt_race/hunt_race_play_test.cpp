// The weekly hunt race: its arithmetic, and the race in the whole game.
#include "engine/store/store.h"
#include "game/liveops/hunt_race/generators.h"
#include "game/liveops/hunt_race/hunt_race_service.h"
#include "game/liveops/hunt_race/rank_view.h"
#include "testing/play_script.h"

namespace {

// Friday 23:59 still belongs to the Saturday six days earlier. Saturday at 01:00 already gets
// 03:00 of the same day, a start that lies two hours ahead.
TEST(HuntRaceRules, TheWeekStartsOnSaturdayAtThree) {
    const std::pair<const char*, const char*> cases[] = {
        {"2027-01-08T23:59:00", "2027-01-02T03:00:00Z"},
        {"2027-01-09T01:00:00", "2027-01-09T03:00:00Z"},
        {"2027-01-10T12:00:00", "2027-01-09T03:00:00Z"},
    };
    for (const auto& [text, start] : cases) {
        DateTime now;
        ASSERT_TRUE(FromText(text, now));
        EXPECT_EQ(ToText(LeaderboardService::GetWeekStartDateTime(now)), start);
    }
}

// The second and third case are exact halves: 1250 places over 100 finds are 12.5 and become 12,
// while 13.5 becomes 14, because halves go to the even number. The last case needs 0 finds and
// must not divide by it.
TEST(HuntRaceRules, FindsBecomePlaces) {
    const struct {
        int Players, Needed, Finds, Places;
    } cases[] = {{2100, 300, 1, 7}, {1350, 100, 1, 12}, {1450, 100, 1, 14}, {2100, 200, 500, 2000}, {2100, 0, 1, 0}};
    for (const auto& c : cases) EXPECT_EQ(LeaderboardService::PlacesGained(c.Players, c.Needed, c.Finds), c.Places);
}

// A gap takes the number of the league before it, and the first league has none before it. So
// "0,60" is refused, while "40,0,90" is accepted.
TEST(HuntRaceRules, TheFirstLeagueCanBeLeft) {
    FindsToLeagueUp finds;
    for (const char* refused : {"0", "0,60", "x"}) EXPECT_FALSE(FromText(refused, finds)) << refused;
    EXPECT_TRUE(FromText("40,0,90", finds));
}

// Adds up the steps as the view would play them. 2000 places take no longer than 200, and the last
// step must land exactly on the requested number.
TEST(HuntRaceRules, AClimbOfAnyLengthPassesAllItsPlacesInTime) {
    for (const auto& [places, expected] : {std::pair{3, 1.02f}, {20, 3.05f}, {200, 3.56f}, {2000, 3.51f}}) {
        const ClimbPlan plan(places, 2.25f);
        float seconds = 0;
        for (int step = 0; step < plan.StepCount(); ++step) seconds += plan.SecondsOf(step);
        EXPECT_NEAR(seconds, expected, 0.01) << places;
        EXPECT_EQ(plan.PlacesAfter(plan.StepCount()), places);
    }
}

// The code is found regardless of case, and a code without a flag gets the fallback given as the
// second argument.
TEST(HuntRaceRules, AnUnknownCountryHasTheWorldFlag) {
    const FlagGenerator flags{{"de", "world"}, "world"};
    EXPECT_EQ(flags.GetFlagByCountryCode("DE"), "de");
    EXPECT_EQ(flags.GetFlagByCountryCode("XX"), "world");
}

// The two scripts below are built from this one, so it has to be defined first. Globals of one
// source file are initialised in their order.
const std::string Find = "cheat Trovara \"Collect one\"\nwait 0.2\n";
const std::string Unlock = "cheat Leaderboard OneItemLeftToUnlock\n" + Find + "go-on\n";
const std::string ReachZone = "cheat Leaderboard OneItemLeftToLeagueUp\n" + Find;
// The second world has no tutorial, which would hold the popups back.
const std::string OnMap = "go-on\nload-map harbour\ngo-on\n";

class HuntRace : public PlayerTest {};

// The second find unlocks the race but does not count in it, so two more finds give a total of 2.
// The interval "2,3" always draws 2, as the upper end is left out. The find on the Time map leaves
// the total at 2, because that mode is not supported.
TEST_F(HuntRace, UnlocksByFindsAndShowsProgressWithoutAds) {
    SetRemote({R"("TrovaraHuntRaceLeaderboard_UnlockAtCollectedAmount": 2,
                  "TrovaraHuntRaceLeaderboard_ItemsToMoveLeagueUpCommaSeparated": "5,,9",
                  "TrovaraHuntRaceLeaderboard_ShowProgressPopupAtCollectedIntervalMinMaxRange": "2,3")"});
    EXPECT_TRUE(Play(OnMap + R"(
        tap item any
        expect league.unlocked false
        tap item any
        tap HuntRaceLeaderboardIntroView/ContinueButton
        tap ConfirmButton
        wait-for-journal "step=huntrace_start"
        tap item any
        tap item any
        tap LeaderboardRankupPopupView/ContinueButton
        expect league.finds 2
        expect league.findsToPopup 2
        tap HuntRaceLeaderboardInGameButton
        tap LeaderboardLeaguesPopupView/ContinueButton
        load-map harbour Time
        go-on
    )" + Find + R"(
        expect league.finds 2
        go-home
        tap LeaderboardEntryButtonView
        wait-for LeaderboardLeaguesPopupView
    )"));
}

// Six league-ups lead from Officer to Sheriff, though the list has only two numbers; the later
// leagues go on with 60. The extra hour brings another tick while the end popup is open, and 2
// joins show that only one new week began.
TEST_F(HuntRace, ClimbsToSheriffAndTheNextWeekStartsOnceAsOfficer) {
    SetRemote({R"("TrovaraHuntRaceLeaderboard_ItemsToMoveLeagueUpCommaSeparated": "40,60")"});
    std::string script = OnMap + "set-clock 2027-01-04T12:00:00\n" + Unlock;
    for (int league = 0; league < 6; ++league) script += ReachZone + "go-on\n";
    ASSERT_TRUE(Play(script + R"(
        expect league.league Sheriff
        expect player.coins 675
        cheat Leaderboard WeekEndsIn10Secs
        wait-for LeaderboardLeagueWeekEndPopupView
        cheat "04_Device Time" Add1HourToDeviceTime
        wait 2
        go-on
        expect league.league Officer
        expect league.finds 0
        expect league.joins 2
        expect league.weekStart "2027-01-09 03:00:00"
        quit
    )"));
    // A start that can't be read begins a new week at the next launch, which is the third join.
    Store(folder.Path).SetText("Game.Trovara.HuntRaceLeaderboard.StartDateTime", "soon");
    EXPECT_TRUE(Play("go-on\nexpect league.joins 3"));
}

// The clock falls back to January 4 at 12:00, long before the start that was set in 2028. The week
// then lasts seven days from there: it still runs on January 11 at 11:00 and is over at 13:00. The
// next one has a normal start again and ends on January 16 at 03:00.
TEST_F(HuntRace, AWeekThatBeganWithTheClockAheadLastsSevenDays) {
    ASSERT_TRUE(
        Play(OnMap + "set-clock 2028-03-01T12:00:00\n" + Unlock + "set-clock 2027-01-04T12:00:00\nwait 1\nquit"));
    EXPECT_TRUE(Play("set-clock 2027-01-11T11:00:00\n" + OnMap + "expect league.joins 1\ngo-home\nwait 1\nquit"));
    // At home, the leagues begin with the result of the ended week.
    EXPECT_TRUE(Play("set-clock 2027-01-11T13:00:00\ngo-on\n" + std::string(R"(
        tap LeaderboardEntryButtonView
        tap LeaderboardLeagueWeekEndPopupView/ContinueButton
        wait-for LeaderboardLeaguesPopupView
        expect league.joins 2
        expect league.weekStart "2027-01-09 03:00:00"
        set-clock 2027-01-16T04:00:00
        tap LeaderboardEntryButtonView
        wait-for LeaderboardLeagueWeekEndPopupView
    )")));
}

// Each of these clocks lies before the start of the week, January 2 at 03:00. No popup may cover
// the game, and the league must still be there once the clock is right.
TEST_F(HuntRace, AClockThatIsBehindDoesNotEndTheWeek) {
    ASSERT_TRUE(Play("set-clock 2027-01-04T12:00:00\n" + OnMap + Unlock + ReachZone + "go-on\nquit"));
    ASSERT_TRUE(Play("set-clock 2026-12-31T12:00:00\n" + OnMap + "quit"));
    ASSERT_TRUE(Play("set-clock 2020-01-01T12:00:00\n" + OnMap + R"(
        set-clock 2026-01-04T12:00:00
        wait 3
        expect views.open.0 "Trovara GameUi"
        quit
    )"));
    EXPECT_TRUE(Play("set-clock 2027-01-06T12:00:00\n" + OnMap + "expect league.league Detective"));
}

// Jumping ahead twice checks that the kept board can be exchanged more than once, and the second
// return also crosses a restart. The one find is that of the league-up, as the unlocking find does
// not count.
TEST_F(HuntRace, ALeagueReturnsAfterAClockThatWasAheadHasEndedItsWeek) {
    const std::string ahead = "set-clock 2028-03-01T12:00:00\nwait 1\ngo-on\nexpect league.league Officer\n";
    const std::string isKept = "wait 1\nexpect league.league Detective\nexpect league.finds 1\n";
    ASSERT_TRUE(Play("set-clock 2027-01-04T12:00:00\n" + OnMap + Unlock + ReachZone + "go-on\n" + ahead +
                     "set-clock 2027-01-05T12:00:00\n" + isKept + ahead + "quit"));
    // The time zone moves the clock from January 9, 04:00 to January 8, 20:00. That lies in the
    // kept week but less than a day before the new start, so the ended week stays ended.
    EXPECT_TRUE(Play("set-clock 2027-01-05T13:00:00\n" + OnMap + isKept + R"(
        set-clock 2027-01-09T04:00:00
        wait 1
        go-on
        expect league.league Officer
        time-zone -8
        wait 1
        expect league.league Officer
    )"));
}

// The 150 coins are the 100 held after the unlock and 50 for the league-up, paid before the game
// is killed. Going home then cuts the second chain short, and the third one reaches Detective,
// both without another payment.
TEST_F(HuntRace, ALeagueUpThatIsCutShortStartsAgainWithoutPaying) {
    ASSERT_TRUE(PlayAndKill(OnMap + Unlock + ReachZone + "wait 1", folder.Path));
    EXPECT_TRUE(Play(OnMap + "expect player.coins 150\n" + Find + R"(
        wait-for LeaderboardRankupPopupView
        go-home
        wait 2
        expect league.league Officer
    )" + OnMap + Find +
                     R"(
        go-on
        expect league.league Detective
        expect player.coins 150
    )"));
}

// The league-up brings 50 coins, and the completed map 100.
TEST_F(HuntRace, TheLastFindOfAMapPaysTheLeagueUp) {
    // 100 at the start, 50 and 100 make 250. After 0.2 seconds no popup has been confirmed, so the
    // payment can't depend on the chain.
    EXPECT_TRUE(Play(OnMap + Unlock + R"(
        expect player.coins 100
        cheat Leaderboard OneItemLeftToLeagueUp
        cheat Trovara "Collect all"
        wait 0.2
        expect player.coins 250
    )"));
}

// Follows the chain in its order: rank, leagues, league-up, and the rank popup of the new board at
// the end.
TEST_F(HuntRace, ATapHurriesTheLeagueUpOn) {
    EXPECT_TRUE(Play(OnMap + Unlock + ReachZone + R"(
        wait 0.5
        tap 540 1850
        wait 1.5
        expect views.open.0 LeaderboardLeaguesPopupView
        tap 540 1850
        wait 1.5
        expect views.open.0 LeaderboardLeagueRankUpPopupView
        tap 540 1850
        wait 1
        tap OpenButton
        tap ContinueButton
        tap LeaderboardRankupPopupView/ContinueButton
        expect league.league Detective
    )"));
}

// This way up does not pass through PayLeagueUp, so the coins stay at 100.
TEST_F(HuntRace, TheRewardPopupMovesThePlayerUpAndPaysNothing) {
    EXPECT_TRUE(Play(OnMap + Unlock + R"(
        cheat Leaderboard ShowLeaderboardRewardPopup
        tap LeaderboardRewardPopup/ContinueButton
        expect league.league Detective
        expect player.coins 100
    )"));
}

// With ad breaks active the counter waits at 0 and nothing opens by itself. The ad break then
// brings the progress popup, and its button leads on to the ad.
TEST_F(HuntRace, TheProgressPopupTakesThePlaceOfAnAdBreaksPopup) {
    SetRemote(
        {R"("fendral_interstitial_enabled": true, "FirstAdFreeSeconds": 0, "AdFreeSeconds": 0, "AdFreeSkips": 0)"});
    EXPECT_TRUE(Play(OnMap + Unlock + "cheat Leaderboard OneItemLeftToShowLeaderboard\n" + Find + R"(
        wait 2
        expect views.open.0 "Trovara GameUi"
        expect league.findsToPopup 0
        cheat Ads "Force ad break"
        tap LeaderboardRankupPopupView/ContinueButton
        wait-for-journal "ads: show interstitial"
    )"));
}

}  // namespace
