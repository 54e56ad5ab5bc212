// The daily set, the album and the runaways, in the whole game.
#include <fmt/format.h>

#include "testing/play_script.h"

namespace {

const std::string OnHarbour = "go-on\nload-map harbour\ngo-on\n";
const std::string Find = "tap item any\nwait 1\n";
const std::string SeeReward = "wait 2\ngo-on\n";

// Written as JSON members without braces, so that SetRemote can take several together. One find
// unlocks the daily set and one more brings it.
constexpr std::string_view EarlySet =
    R"("TrovaraDailyCollections_UnlockItemsCollected": 1, "TrovaraDailyCollections_ItemsToCollectForNextQuest": 1)";
constexpr std::string_view EarlyAlbum =
    R"("TrovaraCollections_UnlockItemsCollected": 1, "fendral_rewarded_enabled": true)";
// The first runaway comes after one find and the next after two more; skipping is possible after 3
// seconds.
constexpr std::string_view EarlyWanted =
    R"("Wanted_UnlockItemsCollected": 1, "Wanted_ItemsToCollectForNextQuest": 2, "Wanted_SecondsToSkip": 3)";
constexpr std::string_view NoWelcome = R"("TrovaraWelcomeBack_IsEnabled": false)";

std::string Repeat(int times, std::string_view lines) {
    std::string script;
    for (int i = 0; i < times; ++i) script += lines;
    return script;
}
std::string TapSetThings(int count) { return Repeat(count, "tap daily-item\n"); }
std::string SetDate(std::string_view date) { return fmt::format("set-clock {}T09:00:00\nwait 0.2\n", date); }

std::string ExpectSet(std::string_view state, std::string_view id, int found) {
    return fmt::format("expect daily.set.state {}\nexpect daily.set.id \"{}\"\nexpect daily.set.found {}\n", state, id,
                       found);
}

class Collections : public PlayerTest {};

// The second script goes on from the state of the first: 2 things on harbour and 1 on station make
// 3, and 2 more on the next day finish the same set at 5. Once the reward is seen, the next set
// waits for one more find.
TEST_F(Collections, ADailySetFollowsThePlayerAndIsFinishedBeforeTheNextOne) {
    SetRemote({EarlySet, NoWelcome});
    ASSERT_TRUE(Play(OnHarbour + Find + "expect daily.set.findsToGo 1\n" + Find + TapSetThings(2) +
                     ExpectSet("Active", "fortune-cookie", 2) + "expect map.found 2\n" +
                     "load-map park Time\ngo-on\nexpect pickups.onMap []\nload-map station\ngo-on\n" +
                     TapSetThings(1)));
    EXPECT_TRUE(Play(OnHarbour + SetDate("2027-01-02") + TapSetThings(2) + ExpectSet("Completed", "fortune-cookie", 5) +
                     "expect pickups.onMap []\n" + SeeReward + ExpectSet("WaitingItemCollection", "", 0) + Find +
                     ExpectSet("Active", "alien-monster", 0) + "expect player.coins 130"));
}

TEST_F(Collections, NoChangeOfTheClockGivesADateTwoSets) {
    SetRemote({EarlySet, NoWelcome});
    // A date already played brings no set, nor does one before the first. At 23:00 on 2027-01-01 a
    // time zone of 2 makes it 01:00 on 2027-01-02, which is a new date. Going to zone 0 and back
    // meets just dates that were used.
    const struct {
        std::string Change;
        bool BringsSet;
    } steps[] = {
        {SetDate("2026-12-29"), false},
        {SetDate("2027-01-01"), false},
        {SetDate("2030-05-05"), true},
        {SetDate("2027-01-01"), false},
        {"set-clock 2027-01-01T23:00:00\ntime-zone 2\nwait 1\n", true},
        {"time-zone 0\nwait 1\ntime-zone 2\nwait 1\n", false},
    };
    const std::string playSet = Find + TapSetThings(5) + SeeReward;
    std::string script = OnHarbour + Find + playSet;
    for (const auto& step : steps) {
        script += step.Change + (step.BringsSet ? playSet : "") + "expect daily.set.state WaitingNextDay\n";
    }
    // Three sets are played, the opening one and two from the table: 130 coins after the first, as
    // in the test above, and 30 more for each of the others.
    EXPECT_TRUE(Play(script + "expect player.coins 190"));
}

TEST_F(Collections, AKillPaysTheSetOnce) {
    SetRemote({EarlySet});
    ASSERT_TRUE(Play(OnHarbour + Find + Find + TapSetThings(4)));
    // Four things were tapped before, so the first step taps the fifth and completes the set.
    // Wherever the kill falls, the sum must end at 130.
    KillAfterEach(
        {OnHarbour + "tap daily-item\nwait 0.2", "wait-for DailyCollectionsCompletedPopup", "tap ClaimButton"},
        OnHarbour + SeeReward + ExpectSet("WaitingNextDay", "fortune-cookie", 5) + "expect player.coins 130");
}

TEST_F(Collections, APurchaseSwitchesTheDailySetOn) {
    SetRemote({EarlySet, R"("TrovaraDailyCollections_IsEnabled": false)"});
    // The two finds before the purchase bring nothing; the two after it bring the set.
    EXPECT_TRUE(Play(OnHarbour + Find + Find + "expect pickups.onMap []\ncheat Ads \"Disable ads\"\n" + Find + Find +
                     ExpectSet("Active", "fortune-cookie", 0)));
}

TEST_F(Collections, FindsAndVideosFillTheAlbumAndAKillPaysTheBadgeOnce) {
    SetRemote({EarlyAlbum});
    const std::string watch = "tap VideoButton\nwait 7\n";
    // Counts up to 6: the shell and the flag make 2, the video that fails to show adds none, one
    // that plays makes 3, and three more fill the set.
    ASSERT_TRUE(Play(OnHarbour + R"(
tap item spiral-shell
wait-for CollectionsTutorialPopup
go-on
expect daily.album.sets.Sea.found 1  # the find that opened the album counts, as all before it do
tap item pirate-flag
tap AlbumButton
ad-network rewarded fails-to-show
)" + watch + "key Escape\nexpect daily.album.sets.Sea.found 2\nad-network rewarded fill\n" +
                     watch + "go-on\ntap AlbumButton\n" + Repeat(3, watch) +
                     R"(expect daily.album.sets.Sea {"found":6,"total":6,"claimed":false})"));
    const std::string open = "go-on\ngo-home\ntap AlbumButton\nwait-for CollectionsProgressPopup\n";
    KillAfterEach({open, "tap ClaimButton", "wait 0.2"},
                  open + "go-on\nexpect daily.album.sets.Sea.claimed true\nexpect player.coins 200");
}

TEST_F(Collections, TheAlbumOpensWithTheThingsOfACompletedWorld) {
    SetRemote({EarlyAlbum});
    // No thing of the set is tapped here: the 3 found come from harbour, which the cheat
    // completes.
    EXPECT_TRUE(Play(OnHarbour + R"(
cheat Trovara "Collect all"
wait 5
go-on
load-map station
wait-for CollectionsTutorialPopup
expect daily.album.sets.Sea.found 3)"));
}

TEST_F(Collections, RunawaysComeInTurnAndCanBeSkippedAfterAWhile) {
    SetRemote({EarlyWanted});
    // The skipped raccoon is not counted as completed, and the hamster follows without further
    // finds. Catching the hamster makes completed 1 and adds nothing to map.found. The wait of 3
    // matches Wanted_SecondsToSkip.
    EXPECT_TRUE(Play(OnHarbour + Find + R"(
wait-for WantedQuestPopup
go-on
expect wanted {"quest":"raccoon","findsToGo":0,"onMap":true,"skippable":false,"completed":0}
load-map park Time
go-on
expect wanted.onMap false
load-map station
go-on
wait 3
tap WantedButton
tap SkipButton
go-on
expect wanted.quest hamster
tap wanted
wait-for WantedCompletedPopup
go-on
expect wanted {"quest":"","findsToGo":2,"onMap":false,"skippable":false,"completed":1}
expect pickups.onMap []
expect map.found 0
)" + Find + Find + "go-on\nexpect wanted.quest koala"));
}

TEST_F(Collections, ASponsorsRunawayComesFirstAndOnlyOnce) {
    SetRemote({EarlyWanted, R"("AssetReplacementMain_ActiveAssetReplacements": "sunnysip")"});
    ASSERT_TRUE(Play(OnHarbour + Find + "go-on\nexpect wanted.quest moose"));
    // With the sponsor's moose caught, two finds bring the raccoon, which comes first where there
    // is no sponsor.
    EXPECT_TRUE(Play(OnHarbour + "tap wanted\n" + SeeReward + Find + Find + "go-on\nexpect wanted.quest raccoon"));
}

TEST_F(Collections, AKillPaysTheRunawayOnce) {
    SetRemote({EarlyWanted});
    // Brings the runaway but does not catch it, so that the kills cover the catch, the popup and
    // the claim.
    ASSERT_TRUE(Play(OnHarbour + Find + "go-on"));
    // The scripted player's seed draws the magnifying glass.
    KillAfterEach({OnHarbour + "tap wanted\nwait 0.2", "wait-for WantedCompletedPopup", "tap ClaimButton"},
                  OnHarbour + SeeReward + R"(
expect wanted {"quest":"","findsToGo":2,"onMap":false,"skippable":false,"completed":1}
expect player.coins 100
expect player.consumables.MagnifyingGlass 4
)");
}

}  // namespace
