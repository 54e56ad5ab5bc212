// The maps of all modes, played to their ends.
#include <gtest/gtest.h>

#include <span>

#include "app/assets/assets.h"
#include "base/files/files.h"
#include "game/map/item_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/levels/level_design.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/world_data.h"
#include "testing/play_script.h"
#include "testing/test_ads.h"
#include "testing/test_game.h"
#include "ui/views/view_records.h"

namespace {

// Clicks as taps would, a pair in two frames and all else at once. The content check tries the taps themselves.
void FindAll(TestGame& game, const GameModeData& mode) {
    // The limit of 100 rounds lets a map that cannot be finished end as a failed expectation in
    // PlayToTheEnd and not as a hang. The items are asked for anew in each round, because the
    // finds of one round may open an area whose items the next round must click.
    for (int round = 0; round < 100 && ItemsLeftToFind() > 0; ++round) {
        std::vector<GameEntity> items = ItemsToFindOnUnlockedAreas();
        // In a pair mode one round handles only the items that share the ItemId of the first one
        // left.
        if (mode.HasPairGameplay) items = ItemsOfGroup(items.front().Get<ItemId>().Value);
        for (const GameEntity item : items) {
            item.Set<CollectableClicked>(true);
            // The clicks of a pair must not fall into the same frame, so each is followed by a
            // frame of its own. For a pair that makes two frames here and a third after the loop.
            if (mode.HasPairGameplay) game.Runs.Frame();
        }
        game.Runs.Frame();
    }
}

// Name is the last part of a map's id in the test of the worlds and the first part in that of the
// challenges. Items is the number of items the populated map must hold.
struct Row {
    const char* Name;
    int Items;
};

// A failed ASSERT returns from this helper only, so the caller's loop goes on with the next map;
// the trace names the map that failed. A map can be played only once per save folder this way,
// since its completions must come to exactly 1.
void PlayToTheEnd(TestGame& game, const std::string& id, int items) {
    SCOPED_TRACE(id);
    const MapData* map = Assets<MapData>().Find(id);
    ASSERT_TRUE(map);
    RequestMap(*map, "test", "progression");
    // Both conditions are needed. The requested map must be the current one, and it must be
    // populated, because the items are counted directly afterwards.
    ASSERT_TRUE(game.RunUntil([&] { return CurrentMap() == map && Game().Has<MapPopulated>(); }));
    EXPECT_EQ(ItemsCount(), items);
    FindAll(game, ModeOf(*map));
    EXPECT_EQ(CompletedCount(*map), 1);
}

// The parameter is the id of a world, from which the ids of its maps are built.
class AllMaps : public testing::TestWithParam<const char*> {};

// One game plays all modes of a world in turn, so each map is also loaded over the one that was
// completed before it.
TEST_P(AllMaps, OfAWorldCanBeCompleted) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    // The order matters: the first three rows are the modes that a premium world has, and the loop
    // below cuts the list after them. A new day mode belongs among them, and the 3 must grow with
    // it.
    const Row rows[] = {{"time", 30},        {"pairs", 36},       {"elite", 60}, {"night", 60},     {"night-time", 30},
                        {"night-pairs", 36}, {"night-elite", 60}, {"grey", 60},  {"grey-time", 30}, {"grey-elite", 60}};
    const bool hasOnlyDayModes = IsPremium(*FindWorld(GetParam()));
    // A premium world plays time, pairs and elite; the others play all ten rows.
    for (const Row& row : std::span(rows).first(hasOnlyDayModes ? 3 : std::size(rows))) {
        // The world "park" and the row "time" give the id "park-time".
        PlayToTheEnd(game, fmt::format("{}-{}", GetParam(), row.Name), row.Items);
    }
}
// Each world becomes a test of its own, with its own folder and game.
INSTANTIATE_TEST_SUITE_P(Modes, AllMaps, testing::Values("park", "harbour", "station", "coral", "snow", "vikings"));

// Four kinds with five numbers each make 20 maps, from "balloons-1" to "hard-5", all played in the
// same game.
TEST(Modes, AllChallengesCanBeCompleted) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    for (const Row& row : {Row{"balloons", 12}, {"thief", 6}, {"cleanup", 10}, {"hard", 15}}) {
        for (int number = 1; number <= 5; ++number)
            PlayToTheEnd(game, fmt::format("{}-{}", row.Name, number), row.Items);
    }
}

// Saves name finds by their position in these lists.
TEST(Modes, ADealDoesNotChange) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    std::string kinds;
    // Only the first batch of one area is compared, but in order, because two items that swap
    // places would already change what a save means. A mismatch here is therefore a matter for
    // existing saves and no reason to just copy the new list.
    for (const auto& item :
         LevelContentOf(*Assets<MapData>().Find("park-time"), 0).Find("fair")->Batches[0].Collectables) {
        kinds += item.Id + " ";
    }
    EXPECT_EQ(kinds, "mushroom mushroom penguin crown yarn roller-skate crystal-ball penguin yarn roller-skate ");
}

// Each line ends in a line break, so the result can be put between other pieces of a script.
// Taps(2) gives two lines, and zero gives none.
std::string Taps(int count) {
    std::string taps;
    while (count-- > 0) taps += "tap item any\n";
    return taps;
}

// It can only begin a script, because it starts with go-on, and it expects the tutorial that the
// first challenge shows.
const std::string StartThief = "go-on\nopen-map thief-1\nwait-for TutorialPopup\ntap Start\n";
// Six taps find everything, as the thief row above has 6 items. Strings at this level are built in
// the order of their definition, so StartThief has to stay above.
const std::string WinThief = StartThief + Taps(6);
const std::string AwaitSuccess = "wait-for \"MapResultPopup SpecialMode Success\"\n";
const std::string AwaitHome = "wait-for \"Trovara MainMenu\"\n";

// The jumble's bar takes the place of the map's.
TEST(Modes, TheJumbleKeepsNoCardOfTheMapBefore) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    RequestMap(*Assets<MapData>().Find("jumble"), "test", "progression");
    ASSERT_TRUE(game.RunUntil([] { return Game().Has<MapPopulated>() && CurrentMap()->Id == "jumble"; }));
    // One more frame after the map is populated, so that the check does not look at entities in
    // the middle of the change.
    game.Runs.Frame();
    // An entity that has an asset and an item id but no view would be a card left over from the
    // map before.
    EXPECT_TRUE(Game().Group(All<Asset, ItemId>().None<ViewRecord>()).IsEmpty());
}

TEST(Modes, ACompletedMapIsPlayedAgainForAVideo) {
    const TemporaryFolder folder;
    // The daily bonus and the welcome back are switched off so that they do not come between the
    // steps of the script.
    EnableVideos(folder.Path, R"("DailyBonus_IsEnabled": false, "TrovaraWelcomeBack_IsEnabled": false)");
    EXPECT_TRUE(PlayScript(R"(
        go-on
        cheat "Hunt Frenzy" SetAllHuntFrenzyEventCompleted
        cheat Trovara "Collect all"
        wait 3
        go-on
        load-map park
        cheat Trovara "Collect all"
        wait-for GameModeRewardPopup
        tap Open
        tap Claim
        tap MapCompletePopup/PlayAgain
        wait 6
        expect map.id park
        expect map.found 0
        expect map.complete false
    )",
                           folder.Path));
}

TEST(Modes, ThePlayerMayStayWhenTheNextWorldOpensEarly) {
    const TemporaryFolder folder;
    // The required 2 finds are exactly the two taps of the script, so the popup is due right after
    // the second.
    WriteFile(folder.Path / "remote.json", R"({"Trovara_EarlierUnlockNextMapEnabled": true,
                                               "Trovara_EarlierNextMapItemsCollectedRequirement": 2})");
    EXPECT_TRUE(PlayScript(R"(
        go-on
        tap item any
        tap item any
        tap "Trovara EarlyUnlockNextMapPopup/StayButton"
        wait 1
        expect map.found 2
        expect player.worlds.1.unlocked true
    )",
                           folder.Path));
}

// The balance is 100 while the first result is shown, 130 at home, and still 130 after the second
// win, although the map then counts two completions.
TEST(Modes, AChallengePaysItsFirstCompletionOnce) {
    const TemporaryFolder folder;
    WriteFile(folder.Path / "remote.json", R"({"Trovara_CoinMultiplierForCurrenciesInSideModes": ""})");
    const std::string first = WinThief + AwaitSuccess + "expect player.coins 100\ntap ContinueButton\nkey Escape\n";
    const std::string again = "open-map thief-1\ntap Start\n" + Taps(6) + AwaitSuccess + "key Escape\n";
    EXPECT_TRUE(PlayScript(first + AwaitHome + "expect player.coins 130\n" + again + AwaitHome +
                               "expect player.coins 130\nexpect maps.thief-1.completed 2",
                           folder.Path));
}

TEST(Modes, TheCoinsOfAChallengeSurviveAnInterruption) {
    // The game is killed shortly after the last find, when the result appears, after its cancel
    // button, and at home. In the last case the coins have already arrived, so the restart must
    // not pay them again.
    const std::string interruptions[] = {"wait 0.3", AwaitSuccess, AwaitSuccess + "tap CancelButton\nwait 0.3",
                                         "go-home\nwait 2\nexpect player.coins 130"};
    for (const std::string& interruption : interruptions) {
        // A fresh folder for each interruption, as a second win in the same one would count as a
        // repetition. The second script starts from what the killed game had saved.
        const TemporaryFolder folder;
        ASSERT_TRUE(PlayAndKill(WinThief + interruption, folder.Path)) << interruption;
        EXPECT_TRUE(PlayScript("go-on\nexpect maps.thief-1.completed 1\nexpect player.coins 130", folder.Path))
            << interruption;
    }
}

TEST(Modes, AChallengeThatRunsOutOfTimeGoesOnOrLeadsHome) {
    const TemporaryFolder folder;
    // A limit of 3 seconds and an extension of 4 let the script run out of time twice without a
    // long wait. The failure neither costs nor pays coins, and the next try begins with nothing
    // found.
    WriteFile(folder.Path / "remote.json",
              R"({"Trovara_ThiefModeTimerSeconds": 3, "Trovara_ThiefModeRvAddSeconds": 4})");
    EXPECT_TRUE(PlayScript(StartThief + R"(
        wait-for "MapResultPopup SpecialMode Failure"
        tap AddTime
        tap item any
        expect map.found 1
        wait-for "MapResultPopup SpecialMode Failure"
        key Escape
        wait-for "Trovara MainMenu"
        expect player.coins 100
        expect maps.thief-1.completed 0
        open-map thief-1
        expect map.found 0
    )",
                           folder.Path));
}

TEST(Modes, PairsExplainThemselvesOnceForDayAndNight) {
    const TemporaryFolder folder;
    // The night map is opened without a tap on Start. If the explanation came up again, the tap on
    // an item would have to get past it.
    EXPECT_TRUE(PlayScript(R"(
        go-on
        open-map park-pairs
        wait-for TutorialPopup
        tap Start
        tap item any
        expect map.found 2
        tap item crown
        open-map park-night-pairs
        wait 2
        expect map.found 0
        tap item any
        expect map.found 2
    )",
                           folder.Path));
}

}  // namespace
