// The timed events in the whole game: runs, tickets, kills and changes of the clock.
#include <fmt/core.h>

#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "testing/play_script.h"

namespace {

constexpr const char *Saturday = "2027-01-02T08:00:00", *InSpring = "2027-05-04T08:00:00";

// The running events are worked out again on a tick of the device's seconds, so the wait is a
// little longer than one.
std::string Clock(std::string_view time) { return fmt::format("set-clock {}\nwait 1.1\n", time); }

// Wins a classic map first, because SetRemote lets the events unlock after one map; without it
// nothing would run at the given time.
std::string Begin(std::string_view time) {
    return "go-on\ncheat Trovara \"Complete next classic map\"\n" + Clock(time);
}

std::string OpenPage(std::string_view id) { return fmt::format("go-home\ntap tab Events\ntap card {}\n", id); }

const std::string Start = "tap PlayButton\nwait 1.5\n";
// The short wait ends between two levels, where a kill is tested; NextLevel waits on until the
// next level is open.
const std::string FindAll = "cheat Trovara \"Collect all\"\nwait 0.1\n";
const std::string NextLevel = FindAll + "wait 3.5\n";
const std::string LeaveResult = "tap TimeLimitedEventCompletePopup/ContinueButton\nwait 1.5\n";

std::string Minutes(int count) {
    std::string lines;
    while (count-- > 0) lines += "cheat Events \"Add a minute\"\n";
    return lines;
}

class Events : public testing::Test {
protected:
    Events() { SetRemote(); }

    testing::AssertionResult Play(const std::string& script) { return PlayScript(script, folder->Path); }
    // The script has to end with a line break, since the wait is appended directly to it.
    bool PlayUntilKilled(const std::string& script) { return PlayAndKill(script + "wait 0.1", folder->Path); }
    // Writes the whole file anew, so settings from an earlier call are gone. The extra settings
    // have to begin with a comma, as they follow the last default value.
    void SetRemote(std::string_view more = {}) {
        WriteFile(folder->Path / "remote.json",
                  fmt::format(R"({{"DailyBonus_IsEnabled": false, "TrovaraWelcomeBack_IsEnabled": false,
                                  "TrovaraEvents_EventsUnlockMapsCountRequirement": 1{}}})",
                              more));
    }

    // Kept for the whole test, so a second Play continues the saved game of the first. It is
    // optional so that a loop can put an empty folder in its place with emplace.
    std::optional<TemporaryFolder> folder{std::in_place};
};

TEST_F(Events, ARunPaysTheStarsThatAreNewInItsOccurrence) {
    // On the first Saturday the events are still locked, so none runs. From 100 coins, a run with
    // 2 stars pays 80 and gives 180; the second run adds 80 for what is new and gives 260, though
    // its weekend ends during play. The last lines then describe the coming weekend, hence 0 stars
    // and 0 seconds left.
    EXPECT_TRUE(Play("go-on\n" + Clock(Saturday) + "expect events.unlocked false\nexpect events.running []\n" +
                     Begin(Saturday) + OpenPage("TLE_Weekend") + Start + R"(expect map.total 8
        tap item any
        expect map.found 1
        )" + Minutes(3) +
                     NextLevel + "expect events.run.level 2\nexpect events.run.stars 3\n" + Minutes(1) +
                     "expect events.run.stars 2\n" + NextLevel + FindAll + "expect player.coins 180\n" + LeaveResult +
                     "expect events.run null\nexpect events.events.TLE_Weekend.stars 2\n" +
                     // The second run starts from the page to which the first has led, and ends after the weekend.
                     Start + Clock("2027-01-04T00:00:00") + NextLevel + NextLevel + FindAll + LeaveResult +
                     "expect player.coins 260\nexpect events.events.TLE_Weekend.secondsLeft 0\n" +
                     "expect events.events.TLE_Weekend.stars 0\n"));
}

TEST_F(Events, TheExperimentWithFewerRewardsChangesOnlyTheWeekend) {
    SetRemote(R"(, "TrovaraEvents_EventsMaxLevels": 1, "Trovara_LessFreeBoosterExperimentEnabled": true)");
    const std::string run = Start + FindAll + LeaveResult;
    // The 27th of March is a Saturday on which the Easter event runs too. The weekend pays 100
    // here, from 100 to 200, and Easter its full 600, as in the test of the clock, which gives
    // 800.
    EXPECT_TRUE(Play(Begin("2027-03-27T08:00:00") + OpenPage("TLE_Weekend") + run + "expect player.coins 200\n" +
                     OpenPage("TLE_Easter") + run + "expect player.coins 800"));
}

// Its main button would lead out of a run that has cost a ticket.
TEST_F(Events, AnAnnouncementWaitsUntilTheRunIsOver) {
    SetRemote(R"(, "TrovaraPvp_PvpWeekendRequiredItemsToEnable": 2)");
    EXPECT_TRUE(Play(Begin(Saturday) + OpenPage("TLE_Weekend") + Start + NextLevel + R"(tap item any
        wait 1
        expect views.open.0 "Trovara GameUi"
        load-map harbour
        tap item any
        wait-for PvpWeekendEnabledPopupView)"));
}

TEST_F(Events, NoChangeOfTheClockPaysAnOccurrenceTwice) {
    SetRemote(R"(, "TrovaraEvents_EventsMaxLevels": 1)");
    struct Case {
        const char* Time;
        int Coins;
    };
    // Easter, whose date differs from year to year, pays 600 and is reset after half a year.
    const Case cases[] = {{"2027-03-28T08:00:00", 700},  {"2027-03-31T23:00:00", 700},  {"2030-04-21T08:00:00", 1300},
                          {"2027-03-28T08:00:00", 1300}, {"2026-04-05T08:00:00", 1900}, {"2027-03-28T08:00:00", 1900}};
    // The cases share one game, so the coins add up and the order counts. A return to Easter 2027
    // pays nothing even after 2030 and 2026 have been played, while 2026 pays its 600 although it
    // lies before the others: 1300 becomes 1900.
    std::string script = Begin(cases[0].Time) + OpenPage("TLE_Easter");
    for (const Case& c : cases) {
        script += Clock(c.Time) + Start + FindAll + LeaveResult + fmt::format("expect player.coins {}\n", c.Coins);
    }
    EXPECT_TRUE(Play(script));
}

TEST_F(Events, AKillLosesNeitherTicketNorStars) {
    struct Case {
        const char* Name;
        std::string UntilKill;
        bool IsStartFree;
        int Coins;
    };
    // Three tickets are given and one is spent, which leaves 2. A kill while loading or between
    // levels makes the next start free, so 2 remain in the end. Once the run is finished or left,
    // the next one costs a ticket and 1 remains; the finished one has already paid its 600, so the
    // coins stay at 700.
    const Case cases[] = {
        {"while loading", "tap PlayButton\n", true, 100},
        {"between levels", Start + FindAll, true, 100},
        {"before the popup", Start + NextLevel + FindAll, false, 700},
        {"after leaving", Start + "tap HomeButton\ntap HomeConfirmPopup/GoHome\nwait 0.2\n", false, 100},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Name);
        // The old folder takes the remote file with it, so SetRemote has to follow.
        folder.emplace();
        SetRemote(R"(, "TrovaraEvents_EventsMaxLevels": 2)");
        ASSERT_TRUE(PlayUntilKilled(Begin(InSpring) + "give Spring_Ticket 3\n" + OpenPage("TLE_Spring") + c.UntilKill));
        EXPECT_TRUE(Play("go-on\n" + Clock(InSpring) +
                         fmt::format("expect player.consumables.Spring_Ticket 2\nexpect player.coins {}\n"
                                     "expect events.events.TLE_Spring.freeStart {}\n",
                                     c.Coins, c.IsStartFree) +
                         OpenPage("TLE_Spring") + Start + NextLevel + FindAll +
                         fmt::format("expect player.coins 700\nexpect player.consumables.Spring_Ticket {}\n",
                                     c.IsStartFree ? 2 : 1)));
    }
}

TEST_F(Events, ClosingTheGameEndsTheRun) {
    // Unlike a kill, quit gives the ticket up: the next start is not free.
    ASSERT_TRUE(Play(Begin(InSpring) + "give Spring_Ticket 3\n" + OpenPage("TLE_Spring") + Start + "quit"));
    EXPECT_TRUE(Play("go-on\n" + Clock(InSpring) + "expect events.events.TLE_Spring.freeStart false"));
}

TEST_F(Events, TicketsAreFoundEachDayAndSoldToWhoHasNone) {
    SetRemote(R"(, "TrovaraEvents_SeasonalEventFreeTicketsPerDay": 1)");
    const std::string find = "cheat Pickups TrySpawnTicket\nwait 1.2\ntap pickup\n";
    // With no ticket, PlayButton opens the shop. The first find and the advertisement give 2
    // tickets but count as 1 for the day, which is the limit, so the timer is gone until the date
    // changes. The second day's find makes 3, and the start takes one, which leaves 2. The lantern
    // comes with that start.
    EXPECT_TRUE(Play(Begin("2027-03-11T08:00:00") + OpenPage("TLE_St_Patrick") + R"(tap PlayButton
        wait-for SeasonalEventTicketsShopPopupView
        key Escape
        load-map harbour
        go-on
        )" + find + R"(wait-for CurrencyUnlockedPopupView
        tap ClaimButton
        wait 2
        tap Watch
        wait 8
        expect player.consumables.StPatrick_Ticket 2
        expect events.events.TLE_St_Patrick.ticketsToday 1
        expect pickups.timer null
        )" + Clock("2027-03-12T08:00:00") +
                     "expect pickups.timer.type StPatrick_Ticket\n" + find + R"(wait 3
        expect views.open.0 "Trovara GameUi"
        expect boosters.unlocked.Lantern false
        )" + OpenPage("TLE_St_Patrick") +
                     Start + R"(expect player.consumables.StPatrick_Ticket 2
        expect boosters.unlocked.Lantern true
        load-map harbour
        expect events.run null)"));
}

TEST_F(Events, TicketsEndWithTheirSeasonAndAreNotAnnouncedAfterItsLastStar) {
    SetRemote(R"(, "TrovaraEvents_EventsMaxLevels": 1)");
    EXPECT_TRUE(Play(Begin(InSpring) + R"(load-map harbour
        expect pickups.timer.type Spring_Ticket
        allow-pickup Vikings_Premium_Map_Unlock_Item
        )" + Clock("2027-05-11T00:00:00") +
                     "expect pickups.timer.type Vikings_Premium_Map_Unlock_Item"));
    // Goes on with the same save and puts the clock back into the season. The one level wins the
    // last star, so a ticket can still appear and be collected, but the timer of the other pickup
    // runs on beside it.
    EXPECT_TRUE(Play("go-on\n" + Clock(InSpring) + "give Spring_Ticket 1\n" + OpenPage("TLE_Spring") + Start + FindAll +
                     LeaveResult + R"(load-map harbour
        go-on
        allow-pickup Vikings_Premium_Map_Unlock_Item
        cheat Pickups TrySpawnTicket
        wait 2
        expect pickups.onMap.0.type Spring_Ticket
        expect pickups.timer.type Vikings_Premium_Map_Unlock_Item
        wait-for StarterPackOfferPopup
        go-on
        tap pickup
        expect events.events.TLE_Spring.ticketsToday 1
        )"));
}

TEST_F(Events, TheReminderLeadsToTheEventsPageAndAnAdComesBetweenLevels) {
    // One find is enough for a reminder. The wait of 11 seconds covers the delay of 4 on a new map
    // and the 5 of the banner, so the button tapped after the find belongs to the reminder.
    SetRemote(R"(, "TrovaraEvents_EventsReminderFindsBetween": 1, "fendral_interstitial_enabled": true,
                 "FirstAdFreeSeconds": 0, "AdFreeSeconds": 0, "AdFreeSkips": 0)");
    // The launch banner comes and goes before the find.
    EXPECT_TRUE(Play(Begin("2027-01-05T08:00:00") +
                     "load-map harbour\ngo-on\nwait 11\ntap item any\ntap OpenEvent\nwait 1\n" +
                     "wait-for-journal \"popup_flow flow_name=event_launch_banner result=play\"\n" + Start + FindAll +
                     "wait-for-journal \"ads: closed interstitial\"\nwait 1\nexpect events.run.level 2\n"));
}

TEST_F(Events, TheLaunchBannerWaitsUntilATimeTrialIsOver) {
    // The clock moves on during the trial, and the 6 seconds after it exceed the longest delay of
    // a launch banner, which is 4. Nothing is marked there, so the banner comes on the next normal
    // map.
    EXPECT_TRUE(Play(Begin("2027-01-11T08:00:00") + "wait 6\nopen-map harbour-time\ngo-on\n" +
                     Clock("2027-01-12T00:00:00") + "wait 6\nload-map harbour\ngo-on\ntap OpenEvent"));
}

TEST_F(Events, AReminderWaitsForTheEndOfAHuntFrenzyThatStartsWithTheSameFind) {
    // A single reminder is allowed, so if it were spent at the find that starts the frenzy, the
    // last tap would find no button.
    SetRemote(R"(, "TrovaraEvents_EventsReminderFindsBetween": 1, "TrovaraEvents_EventsReminderMaxTimes": 1,
                 "TrovaraHuntFrenzy_HuntFrenzyInitialEventStartAtCollectedAmount": 1)");
    EXPECT_TRUE(Play(Begin("2027-01-05T08:00:00") + R"(load-map harbour
        go-on
        wait 11
        tap item any
        tap StartButton
        cheat "Hunt Frenzy" CollectAllHuntFrenzyItems
        wait-for HuntFrenzyProgressPopupView
        key Escape
        tap item any
        tap OpenEvent)"));
}

TEST_F(Events, ABannerThatIsOpenWhenAHuntFrenzyStartsAsksBeforeItLeaves) {
    EXPECT_TRUE(Play(Begin("2027-01-05T08:00:00") + R"(load-map harbour
        go-on
        wait 3.5
        cheat "Hunt Frenzy" TryStartHuntFrenzy
        tap StartButton
        tap OpenEvent
        wait-for HuntFrenzyHomeConfirmPopup
        expect frenzy.state Active
        tap HuntFrenzyHomeConfirmPopup/GoHome
        wait-for "Trovara MainMenu"
        expect home.tab Events
        )" + Start + "expect events.run.level 1"));
}

TEST_F(Events, ARemoteScheduleReplacesTheListUnlessItCannotBeRead) {
    const auto schedule = [](std::string_view every) {
        return fmt::format(R"(, "TrovaraEvents_Schedules": "[{{\"Ids\": [\"TLE_Summer\"], \"Lasts\": 5,)"
                           R"( \"Start\": \"2027-01-01T00:00:00\", \"Every\": {}}}]")",
                           every);
    };
    SetRemote(schedule("30"));
    EXPECT_TRUE(Play(Begin(Saturday) + "expect events.running.0 TLE_Summer"));
    // An Every of 0 makes the row unusable, and the weekend runs as it does without a remote
    // schedule.
    SetRemote(schedule("0"));
    EXPECT_TRUE(Play("go-on\n" + Clock(Saturday) + "expect events.running.0 TLE_Weekend"));
}

}  // namespace
