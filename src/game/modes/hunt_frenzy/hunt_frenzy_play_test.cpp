// The hunt frenzy in the whole game.
#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "testing/play_script.h"

namespace {

// The second world has no tutorial, which would stop the clock.
const std::string OnMap = "go-on\nload-map harbour\ngo-on\n";
// The shared scripts are fragments that each end in a line break, so that tests can join them with
// + in the order of play.
const std::string StartStage = "cheat \"Hunt Frenzy\" TryStartHuntFrenzy\nwait 0.2\ngo-on\n";
// The map is completed while the stage still runs, and the fragment ends with the unlock popup
// open, so the next step has to deal with that popup.
const std::string StartStageAndFinishMap = StartStage + R"(
    cheat Trovara "Collect all"
    tap GameModeRewardPopup/OpenChest
    tap GameModeRewardPopup/Close
    wait-for MapCompleteUnlockPopup_HuntFrenzy
    wait 1
)";
const std::string WinStage = "cheat \"Hunt Frenzy\" CollectAllHuntFrenzyItems\n";
const std::string AwaitProgress = "wait-for HuntFrenzyProgressPopupView\n";

class HuntFrenzy : public testing::Test {
protected:
    HuntFrenzy() {
        // Two finds bring the first stage, so one find leaves findsToNext at 1. The constructor
        // writes this before the test body runs, which lets a test replace the file before it
        // calls Play.
        WriteFile(folder.Path / "remote.json",
                  R"({"TrovaraHuntFrenzy_HuntFrenzyInitialEventStartAtCollectedAmount": 2})");
    }
    testing::AssertionResult Play(const std::string& script) { return PlayScript(OnMap + script, folder.Path); }

    TemporaryFolder folder;
};

TEST_F(HuntFrenzy, StartsByItselfAndAQuestEndsWithItsChest) {
    EXPECT_TRUE(Play(R"(
        tap item any
        expect frenzy.findsToNext 1
        tap item any
        wait-for HuntFrenzyUITutorialPopupView
        wait 3
        expect frenzy.seconds 80
        tap StartButton
        tap frenzy-item
        tap frenzy-item
        tap frenzy-item
        expect frenzy.state Active
        tap frenzy-item
    )" + AwaitProgress +
                     R"(
        expect frenzy.lastResult Success
        expect frenzy.findsToNext 30
        tap RVButton
        wait-for-journal "hunt_frenzy_items_required=5"
        expect frenzy.stage 2
        wait 1
    )" + WinStage + AwaitProgress +
                     "tap RVButton\nwait 1\n" + WinStage + AwaitProgress + R"(
        key Escape
        expect player.coins 100
        tap ClaimRewardButton
        tap RVButton
        wait 3
        expect player.coins 220
        expect player.consumables.MagnifyingGlass 5
        expect frenzy.chestOwed ""
        expect map.found 2
    )"));
}

// The pause of 3600 must not use up the 80 seconds, of which the wait of 70 leaves about 10. After
// the dismissal the stage is still number 1, since only a completed stage moves the quest on.
TEST_F(HuntFrenzy, AStageThatIsLostDismissedOrLeftComesBack) {
    EXPECT_TRUE(Play(StartStage + R"(
        pause 3600
        wait 70
        expect frenzy.state Active
    )" + AwaitProgress +
                     R"(
        expect frenzy.lastResult Failed
        tap RVButton
        wait 83
        expect views.open.0 "Trovara GameUi"
        tap FrenzyWidget
        tap RVButton
        wait 1
        expect frenzy.state Active
        tap FrenzyWidget
        tap FrenzyWidget
        wait-for-journal "result=Dismiss"
        wait 0.1
        expect pickups.onMap []
    )" + StartStage + R"(
        expect frenzy.stage 1
        tap HomeButton
        tap HuntFrenzyHomeConfirmPopup/GoHome
        wait 2
        expect frenzy.state Inactive
    )"));
}

TEST_F(HuntFrenzy, AnnouncementsWaitUntilTheStageIsOver) {
    // Replaces the fixture's whole remote.json, so its amount of 2 doesn't apply here. The cheat
    // starts the stage instead.
    WriteFile(folder.Path / "remote.json", R"({"JourneyMode_AmountOfItemsToFeatureUnlock": 1,
        "JourneyMode_AmountOfItemsToCollectForAnnouncementPopup": 0})");
    EXPECT_TRUE(Play(StartStage + R"(
        tap item any
        wait 2
        expect views.open.0 "Trovara GameUi"
    )" + WinStage + AwaitProgress +
                     R"(
        key Escape
        tap item any
        wait-for JourneyAnnouncementPopup
    )"));
}

// The stage has to stay playable after the map is complete, boosters included, and its popup then
// offers the way to the next world.
TEST_F(HuntFrenzy, AStageOutlastsItsMapAndLeadsToTheNextWorld) {
    EXPECT_TRUE(Play(StartStageAndFinishMap + R"(
        tap ContinueHuntFrenzyButton
        wait 1
        tap MagnifyingGlassButton
        wait 0.1
        expect boosters.buttons.MagnifyingGlass.count 2
    )" + WinStage + AwaitProgress +
                     R"(
        tap "Next World"
        wait 3
        expect map.id station
    )"));
}

// Escape closes only the offer and leaves the stage Active. The dismissal that follows must still
// bring up the progress popup, because that is the way off a finished map.
TEST_F(HuntFrenzy, DismissingAStageOnAFinishedMapLeadsOn) {
    EXPECT_TRUE(Play(StartStageAndFinishMap + R"(
        key Escape
        wait 1
        expect frenzy.state Active
        tap FrenzyWidget
        tap FrenzyWidget
    )" + AwaitProgress));
}

TEST_F(HuntFrenzy, AKillNeitherLosesTheChestNorPaysItTwice) {
    const std::string win =
        OnMap + "cheat \"Hunt Frenzy\" StartLastHuntFrenzyEventOnQuest\nwait 0.2\ngo-on\n" + WinStage;
    // The kill comes before the claim, shortly after it, and well after it.
    for (const char* beforeKill : {"wait 0.2", "tap ClaimRewardButton\nwait 0.4", "tap ClaimRewardButton\nwait 1.5"}) {
        // A new folder for each round keeps the saves apart, while both runs of a round share it
        // so that the second finds what the first saved.
        const TemporaryFolder data;
        ASSERT_TRUE(PlayAndKill(win + beforeKill, data.Path));
        EXPECT_TRUE(PlayScript(OnMap + "wait 1\ngo-on\ngo-on\nexpect player.coins 160", data.Path)) << beforeKill;
    }
}

}  // namespace
