// The progress chest, the help bubble, the daily gift, the calendar and the welcome back, in the whole game.
#include "engine/canvas/canvas.h"
#include "game/level/hud/road_map.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/level/navigation/going_home.h"
#include "game/liveops/calendar/calendar.h"
#include "game/map/map_records.h"
#include "testing/play_script.h"
#include "testing/test_game.h"

namespace {

// Each constant here ends with a line break, so that pieces can be joined with + and the next
// command starts on a line of its own.
const std::string AwaitHome = "wait-for \"Trovara MainMenu\"\n";
// A new player has 100 coins and 3 magnifying glasses, and this pays nothing.
const std::string OpenDailies = "go-on\ncheat Trovara \"Complete next classic map\"\ngo-home\n" + AwaitHome;
// In the tests below one use fills a chest completely, whatever its target is.
const std::string FillChest = "cheat \"Chest Progress\" ChestProgressAddProgress\n";
// The first wait gives the map of the day time to open. The cheat collects everything instead of
// tapping item by item.
const std::string WinChallenge = "wait 1.5\ngo-on\ncheat Trovara \"Collect all\"\n";
// This works only on the Daily page and with a gift that is ready, so tests open that tab first
// and leave this out for dates that pay nothing.
const std::string ClaimGift = "tap GiftButton\ntap ClaimButton\nwait 1.5\ngo-on\nwait 2\n";
const std::string LeaveResult = "wait 5\nkey Escape\nwait 4\n";

// These are bare members of the remote JSON without braces, so a test can pass several of them in
// one SetRemote list.
constexpr std::string_view Videos = R"("fendral_rewarded_enabled": true)";
constexpr std::string_view NoGift = R"("DailyBonus_IsEnabled": false)";
constexpr std::string_view NoWelcome = R"("TrovaraWelcomeBack_IsEnabled": false)";
constexpr std::string_view EarlyChest = R"("Trovara_ProgressChestUnlockCollectableCountRequirement": 0)";

// Builds the commands that set nine in the morning of a date written as year-month-day. The short
// wait lets some frames run, so that the game has seen the new date before the next command.
std::string SetDate(std::string_view date) { return fmt::format("set-clock {}T09:00:00\nwait 0.2\n", date); }

// Both numbers are totals and not gains, so callers add the 100 coins and 3 magnifying glasses of
// a new player to what they expect to be paid.
std::string Purse(int coins, int magnifiers) {
    return fmt::format("expect player.coins {}\nexpect player.consumables.MagnifyingGlass {}\n", coins, magnifiers);
}

// Play calls within one test continue the same saved game, which lets a test prepare a player in
// one call and check the next launch in another.
class Daily : public PlayerTest {};

// A single claim of the first chest pays 40 coins and 1 magnifying glass, so the doubled one leads
// from 100 and 3 to 180 and 5. The failed video before it must pay nothing and leave the popup
// usable. An item found with a full chest leaves progress at 55 of 55. After the third chest comes
// a rest of 14400 seconds, or 4 hours: 03:59:50 plus 2 seconds is still inside it, and 10 seconds
// more are past it, with the index back at 0.
TEST_F(Daily, TheChestFillsOpensAndRests) {
    SetRemote({EarlyChest, Videos});
    EXPECT_TRUE(Play("go-on\nload-map harbour\ngo-on\ntap item any\nwait 1\nexpect daily.chest.progress 1\n" +
                     FillChest + R"(
wait-for ProgressChestPopup
ad-network rewarded fails-to-show
tap DoubleClaim
wait 2
key Escape
expect player.coins 100
ad-network rewarded fill
tap DoubleClaim
wait 9
)" + Purse(180, 5) + FillChest +
                     R"(
tap item any
wait 3
expect views.open.0 "Trovara GameUi"
expect daily.chest {"state":"Completed","index":1,"progress":55,"target":55,"secondsLeft":0}
tap ChestButton
tap ClaimButton
wait 3
go-on
)" + FillChest + R"(
tap ChestButton
tap ClaimButton
wait 3
go-on
tap item any
expect daily.chest.state Cooldown
expect daily.chest.progress 0
expect player.coins 340
set-clock 2026-06-01T00:00:00
wait 0.2
expect daily.chest.secondsLeft 14400
set-clock 2026-06-01T03:59:50
wait 2
expect daily.chest.state Cooldown
wait 10
expect daily.chest.state Available
expect daily.chest.index 0
)"));
}

// Here the video is the way to open the chest and not only to double it, so a failure must leave
// the state at Completed and the purse as it was.
TEST_F(Daily, AFailedVideoLeavesTheChestFull) {
    SetRemote({EarlyChest, Videos, R"("Trovara_ProgressChestClaimRvVersion": 3)"});
    EXPECT_TRUE(Play("go-on\nload-map harbour\ngo-on\nad-network rewarded fails-to-show\n" + FillChest +
                     "tap OpenWithVideo\nwait 8\ngo-on\n" + "expect daily.chest.state Completed\n" + Purse(100, 3)));
}

// The bubble needs 4 seconds without a find. The park map in Time mode stays without it after 5
// seconds. On harbour the second tap restarts the count, so 2.5 plus 2.5 seconds show nothing, and
// 2.2 more make 4.7 since that tap. Left alone it goes and counts as ignored once; using it sets
// the count back to 0 and adds a magnifying glass without taking coins.
TEST_F(Daily, TheHelpBubbleWaitsLongerEachTimeItIsIgnored) {
    SetRemote({R"("Trovara_InactivityTimeToShowHintInSeconds": 4, "Trovara_HintShowTimeInSeconds": 2)",
               R"("Trovara_PostponeHintTimeInSeconds": 4)"});
    EXPECT_TRUE(Play(R"(
go-on
load-map park Time
go-on
wait 5
expect daily.stuck {"shown":false,"ignored":0}
load-map harbour
go-on
tap item any
wait 2.5
tap item any
wait 2.5
expect daily.stuck.shown false
wait 2.2
expect daily.stuck.shown true
wait 7
expect daily.stuck {"shown":false,"ignored":1}
tap StuckHint
tap BuyButton
wait 1
wait-for "Trovara GameUi"
expect daily.stuck {"shown":false,"ignored":0}
)" + Purse(100, 4)));
}

// Escape closes the popup without claiming, so the first gift is still there for the Daily page.
TEST_F(Daily, EightDaysGiveAWeekOfGiftsAndBeginTheNext) {
    std::string script = OpenDailies + "wait-for DailyBonusPopup\nkey Escape\ntap tab Daily\n";
    for (int day = 1; day <= 8; ++day) {
        script += SetDate(fmt::format("2027-01-{:02}", day)) + ClaimGift;
        // The count runs from 1 to 7 and starts again: day 7 gives 6 % 7 + 1 = 7, and day 8 gives
        // 7 % 7 + 1 = 1.
        script += fmt::format("expect daily.gift {{\"ready\":false,\"claimed\":{}}}\n", (day - 1) % 7 + 1);
    }
    // The first six days pay 50, 75 and 100 coins and one magnifying glass in all, the seventh
    // 150, and the eighth 50 again as the first of a new week. The journal must then hold a
    // notification for the next morning.
    EXPECT_TRUE(Play(script + Purse(100 + 50 + 75 + 100 + 150 + 50, 4) +
                     "wait-for-journal \"'Trovara' for 2027-01-09T10:00\""));
}

// A pause of 50400 seconds is 14 hours, so 20:00 becomes 10:00 on the next date. The second gift
// must open on return, without a new launch.
TEST_F(Daily, AGiftOpensAfterANightInTheBackground) {
    SetRemote({NoWelcome});
    EXPECT_TRUE(Play("set-clock 2027-01-02T20:00:00\n" + OpenDailies + R"(
tap DailyBonusPopup/ClaimButton
wait 2
go-on
pause 50400
tap DailyBonusPopup/ClaimButton
wait 2
expect daily.gift {"ready":false,"claimed":2}
)"));
}

// Going back to a date that has paid gives nothing, and neither does a date before the first ones.
// A jump to 2030 pays once but does not block 4 January 2027 afterwards. That date is reached by
// the time zone: 23:00 on the 3rd is 01:00 on the 4th two hours further east, and switching the
// zone back and forth must not pay it again.
TEST_F(Daily, NoChangeOfTheClockPaysADateTwice) {
    const struct {
        std::string Change;
        bool Pays;
    } steps[] = {
        {SetDate("2027-01-02"), true},
        {SetDate("2027-01-03"), true},
        {SetDate("2026-12-31"), false},
        {SetDate("2027-01-01"), false},
        {SetDate("2027-01-03"), false},
        {SetDate("2030-05-05"), true},
        {SetDate("2027-01-03"), false},
        {"set-clock 2027-01-03T23:00:00\ntime-zone 2\nwait 1\n", true},
        {"time-zone 0\nwait 1\ntime-zone 2\nwait 1\n", false},
        {SetDate("2027-01-05"), true},
    };
    SetRemote({NoWelcome});
    std::string script = OpenDailies + "go-on\ntap tab Daily\n";
    for (const auto& step : steps) {
        // A paying step claims its gift first, so ready must be false after either kind of step.
        script += step.Change + (step.Pays ? ClaimGift : "") + "expect daily.gift.ready false\n";
    }
    // The first gift, taken by go-on, and the five paying steps make 6.
    EXPECT_TRUE(Play(script + "expect daily.gift.claimed 6"));
}

// One regular gift is claimed before the sponsor's week is switched on. The eight claims from 2 to
// 9 January are then seven of the sponsor and one regular, which is the second of its week, so
// claimed ends at 2 and not at 1 or 8.
TEST_F(Daily, ASponsorsWeekComesFirstAndLeavesTheRegularOneAsItWas) {
    ASSERT_TRUE(Play(OpenDailies + "go-on\nexpect player.coins 150"));
    SetRemote({R"("AssetReplacementMain_ActiveAssetReplacements": "sunnysip")"});
    std::string script = AwaitHome + "tap tab Daily\n";
    for (int day = 2; day <= 9; ++day) script += SetDate(fmt::format("2027-01-{:02}", day)) + ClaimGift;
    EXPECT_TRUE(Play(script + "expect daily.gift.claimed 2\n" + Purse(150 + 60 + 90 + 120 + 200, 3 + 2 + 1)));
}

// A failed video must unlock nothing. Once the 30th is unlocked it opens again although videos
// fail, so no second one is asked for. The 31st is won after the clock has passed midnight and
// still counts for January, because the day is the one whose map was opened. The win pays 50
// coins.
TEST_F(Daily, AMissedDayCostsOneVideoAndADayCountsAfterMidnight) {
    SetRemote({NoGift, NoWelcome, Videos});
    EXPECT_TRUE(Play(OpenDailies + "tap tab Daily\n" + SetDate("2027-01-31") + R"(
ad-network rewarded fails-to-show
tap card Daily_2027_1_30
wait 5
go-on
expect daily.calendar.unlocked []
ad-network rewarded fill
tap card Daily_2027_1_30
wait 8
expect map.id Daily_2027_1_30
go-home
tap tab Daily
ad-network rewarded fails-to-show
tap card Daily_2027_1_30
wait 2
expect map.id Daily_2027_1_30
go-home
tap tab Daily
tap card Daily_2027_1_31
)" + SetDate("2027-02-01") +
                     WinChallenge + LeaveResult + R"(
expect daily.calendar {"year":2027,"month":1,"completed":[31],"unlocked":[30,31],"milestonesPaid":0}
expect player.coins 150
expect maps.park.completed 1
tap LaterButton
expect home.cards [{"id":"Daily_2027_2_1","state":"current"}]
set-clock 2026-11-02T00:00:00
wait 0.2
expect home.cards.0.id Daily_2026_11_2
)"));
}

// February 2027 has 28 days, and all 4 milestones must still be reachable. The first pays 50 coins
// and the other three 375 together, which makes 525. Resetting the days clears the completed list
// but not the paid milestones, so completing the month again opens no popup and pays nothing.
TEST_F(Daily, AShortMonthPaysEveryMilestoneOnce) {
    SetRemote({NoGift, NoWelcome});
    EXPECT_TRUE(Play(OpenDailies + SetDate("2027-02-03") + R"(
tap tab Daily
cheat Daily CompleteNextMilestone
wait-for DailyMilestoneCompletedPopup
go-on
expect player.coins 150
cheat Daily CompleteTheMonth
go-on
cheat Daily ResetAllDays
expect daily.calendar.completed []
cheat Daily CompleteTheMonth
wait 1
expect views.open.0 "Trovara MainMenu"
expect daily.calendar.milestonesPaid 4
expect player.coins 525
)"));
}

TEST_F(Daily, AKillPaysTheChestOnce) {
    SetRemote({EarlyChest, R"("Trovara_ProgressChestOpenPopupWhenReadyChestsCount": 9)"});
    const std::string onMap = "go-on\nload-map harbour\ngo-on\n";
    // The last script must hold wherever the kill fell: go-on claims the chest if it was still
    // waiting, and the totals allow for exactly one payment of 40 coins and 1 magnifying glass.
    KillAfterEach({onMap + FillChest + "wait-for ProgressChestPopup", "tap ClaimButton"},
                  onMap + "wait 2\ngo-on\nexpect daily.chest.index 1\n" + Purse(140, 4));
}

// Two popups follow each other after the absence, so the closing script has one go-on for each.
// Together they pay 100 coins and 2 magnifying glasses.
TEST_F(Daily, AKillPaysTheGiftAndTheWelcomeBackOnce) {
    ASSERT_TRUE(Play(OpenDailies + "go-on\n" + Purse(150, 3)));
    const std::string later = SetDate("2027-01-09");
    KillAfterEach(
        {later + "wait-for GenericChestPopupView", "tap ClaimButton", "wait-for DailyBonusPopup", "tap ClaimButton"},
        later + AwaitHome + "wait 1.5\ngo-on\nwait 2\ngo-on\nexpect daily.welcomeBack.ready false\n" + Purse(250, 5));
}

// The seventh gift takes two claims, one in the gift popup and one in the chest popup. A kill
// between them must neither lose the 150 coins nor pay them twice.
TEST_F(Daily, AKillPaysTheChestOfTheSeventhDayOnce) {
    std::string sixDays = OpenDailies + "go-on\ntap tab Daily\n";
    // Starts at day 2, because the go-on before it has taken the first gift.
    for (int day = 2; day <= 6; ++day) sixDays += SetDate(fmt::format("2027-01-{:02}", day)) + ClaimGift;
    ASSERT_TRUE(Play(sixDays + Purse(325, 4)));
    const std::string seventh = SetDate("2027-01-07") + "wait-for DailyBonusPopup\n";
    KillAfterEach({seventh + "tap ClaimButton\nwait-for DailyBonusChestPopup", "tap DailyBonusChestPopup/ClaimButton"},
                  SetDate("2027-01-07") + AwaitHome + "wait 1.5\ngo-on\nwait 2\ngo-on\n" + Purse(475, 4) +
                      R"(expect daily.gift {"ready":false,"claimed":7})");
}

// Four days come from the cheat, so the won fifth day also reaches the first milestone. Day and
// milestone pay 50 coins each, from 100 to 200. The closing script wins the same day again, which
// must add nothing if the kill came after the payment.
TEST_F(Daily, AKillPaysTheDayAndItsMilestoneOnce) {
    SetRemote({NoGift});
    const std::string fifth = SetDate("2027-01-05");
    std::string setUp = OpenDailies + fifth;
    for (int day = 1; day < 5; ++day) setUp += "cheat Daily CompleteADay\n";
    ASSERT_TRUE(Play(setUp + "wait 0.1"));
    const std::string win = fifth + "tap tab Daily\ngo-on\ntap card Daily_2027_1_5\n" + WinChallenge;
    KillAfterEach({win, "wait 0.2", "wait 5\nkey Escape"},
                  win + LeaveResult + "expect daily.calendar.milestonesPaid 1\n" + Purse(200, 3));
}

// Guards against entities that pile up with each new day and each map that is left.
TEST_F(Daily, AYearOfDaysLeavesAsManyEntitiesAsOne) {
    SetRemote({NoGift, NoWelcome});
    ASSERT_TRUE(Play(OpenDailies));
    // Drives the game directly instead of by script, to count entities. The Play before it has
    // left a save in the same folder with the dailies open.
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntil([] { return Maybe<DailyCalendar>() != nullptr; }));
    GameContext& context = Game();
    // Lets delayed clean-up finish, so that a count does not include what is about to go.
    const auto settle = [&] {
        for (int frame = 0; frame < 90; ++frame) game.Runs.Frame();
    };
    settle();
    std::vector<std::size_t> entities;
    // Four jumps of 120 days cover 480 days. As 120 is a multiple of 20, each jump plays the same
    // design, and the counts can be compared.
    for (int jump = 0; jump < 4; ++jump) {
        // The designs repeat every 20 days.
        The<Clock>().SetDeviceTime(The<Clock>().UtcNow() + std::chrono::days(120));
        const DailyLevelData day = MakeDailyLevel(CalendarToday());
        context.Create(StartDailyEventRequest{day.MonthData, day.Map, day.Index});
        ASSERT_TRUE(game.RunUntil([&] { return context.Has<MapPopulated>(); }));
        GoBackHome();
        settle();
        entities.push_back(context.Entities().size());
    }
    // The first count is already taken after one played day, so whatever the first day creates for
    // good is in both numbers.
    EXPECT_LE(entities.back(), entities.front());
}

TEST_F(Daily, AnIndexPastTheRoadsEndCompletesAllMarkersAndLeavesTheLine) {
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    auto& road = dynamic_cast<RoadMapLayout&>(MainHud()->OwnCanvas().Make("RoadMapLayout", MainHud()->Root()));
    // Puts a space after each color, the last one too, hence the space at the end of the expected
    // texts.
    const auto colors = [&] {
        std::string text;
        for (const RoadMapElement& marker : road.Markers()) text += marker.Color + " ";
        return text;
    };
    road.Init(3, "coral");
    road.SetActiveElementIndex(1);
    EXPECT_EQ(colors(), "coral marigold off ");
    road.SetActiveElementIndex(3);
    EXPECT_EQ(colors(), "coral coral coral ");
    // Index 1 has filled one of the two gaps between three markers. Index 3 has no marker, so the
    // line keeps that half.
    EXPECT_FLOAT_EQ(road.FilledShare(), 0.5f);
}

}  // namespace
