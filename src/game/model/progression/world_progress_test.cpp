/*
 * Checks the unlock rules, the lookup of maps by mode, the saved finds and seeds, the rules for
 * completion, the choice of a design and the timers. The tests write saved values and config
 * fields directly and then ask the queries again, so each one reads as a sequence in which later
 * expectations build on earlier changes.
 */
#include "game/model/progression/world_progress.h"

#include "game/model/progression/game_mode_rules.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/test_worlds.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/map_loading_options.h"

namespace {

using enum ProgressionType;

class WorldProgressTest : public TestWorlds {};

}  // namespace

TEST_F(WorldProgressTest, WorldsOpenOneBehindTheOther) {
    EXPECT_EQ(WorldsOnProgression(Default), (std::vector<const WorldData*>{&worlds[0], &worlds[1]}));
    EXPECT_EQ(Unlocked(), "a--");
    EXPECT_EQ(HighestUnlockedWorld(), &worlds[0]);
    EXPECT_EQ(NextUnlockableWorld(worlds[0], Default), &worlds[1]);

    // Enough finds open the next one early; completed rounds count in full.
    unlocksConfig.EarlierUnlockNextMapEnabled = true;
    unlocksConfig.EarlierNextMapItemsCollectedRequirement = 5;
    // Two finds stay below the required five, so the second world remains closed.
    Find(classic[0], 2, 0);
    EXPECT_EQ(Unlocked(), "a--");
    saved::CompletedCount[classic[0].Id].Set(1);
    // One completed round of three items plus the two current finds.
    EXPECT_EQ(TotalItemsCollectedInAllSession(classic[0]), 5);
    EXPECT_TRUE(IsUnlockedByPreviousClassicMapWorld(worlds[1], Default));
    // Takes the completion back, so that only the finds, 2 + 3, can open the next world.
    saved::CompletedCount[classic[0].Id].Set(0);
    Find(classic[0], 2, 3);
    EXPECT_EQ(Unlocked(), "ab-");
    unlocksConfig.EarlierUnlockNextMapEnabled = false;
    EXPECT_EQ(Unlocked(), "a--");
    saved::CompletedCount[classic[0].Id].Set(1);
    EXPECT_EQ(Unlocked(), "ab-");
    EXPECT_EQ(CompletedWorldsCount(Default), 1);
    EXPECT_TRUE(AreAllWorldsUnlocked(Default));
    // The second world is open but its classic map is not completed, and the last world decides.
    EXPECT_FALSE(HasFinishedAllClassicMaps(Default));

    // A premium world opens when it is bought, or once it was begun.
    SetStarted(classic[2], true);
    EXPECT_EQ(Unlocked(), "abc");
    // With the start withdrawn and no purchase, the world is locked again and no method can be
    // named.
    SetStarted(classic[2], false);
    EXPECT_EQ(UnlockMethod(worlds[2], Default), "unknown_unlock_method");
    saved::Purchased["c"].Set(true);
    saved::PurchaseMethod["c"].Set(2);
    EXPECT_EQ(UnlockMethod(worlds[2], Default), "premium_items");
}

TEST_F(WorldProgressTest, ModesAreFoundOnTheirProgression) {
    EXPECT_EQ(ClassicMap(worlds[1]), &classic[1]);
    EXPECT_EQ(ClassicMap(worlds[1], Night), &night);
    // The first world has no night map, and its classic map does not stand in for one.
    EXPECT_EQ(ClassicMap(worlds[0], Night), nullptr);
    EXPECT_EQ(PlayableMaps(worlds[1], Default), (std::vector<const MapData*>{&classic[1], &pairs}));
    EXPECT_EQ(PlayableMaps(worlds[1], Night), std::vector<const MapData*>{&night});
    EXPECT_TRUE(IsClassicMap(night));
    // All worlds use the same areas, so the first one is found.
    EXPECT_EQ(WorldOfArea(areas[1]), &worlds[0]);

    EXPECT_FALSE(IsUnlocked(pairs));  // classic comes first
    // Two steps are needed: the first world's completion opens the second world, and the second
    // world's own classic map then opens pairs.
    saved::CompletedCount[classic[0].Id].Set(1);
    saved::CompletedCount[classic[1].Id].Set(1);
    EXPECT_TRUE(IsUnlocked(pairs));
    EXPECT_EQ(ModesUnlockedBy(modes[0]), std::vector<const GameModeData*>{&modes[1]});

    // A completed world without an elite hunt is still played in its classic mode.
    unlocksConfig.EliteHuntEnabled = true;
    // The hunt is switched on and classic is completed, but there is no hunt map, so the classic
    // map keeps its place.
    EXPECT_EQ(PlayableMaps(worlds[1], Default), (std::vector<const MapData*>{&classic[1], &pairs}));
}

TEST_F(WorldProgressTest, FindsAreKeptByItemAndPlace) {
    // Without the place these two would be one: lamp1 at 2, lamp at 12.
    SetCollectedItems("aClassic", "near", {{"lamp1", 2}, {"key", 0}});
    EXPECT_EQ(data->GetText("Game.Trovara.Map.aClassic.Area.near.CollectedItems"),
              R"({"CollectedItems":[{"Id":"lamp1","Index":2,"BatchIndex":0},{"Id":"key","Index":0,"BatchIndex":0}]})");
    const auto places = CollectedItemPlaces("aClassic", "near");
    // Written together without a separator, both pairs would read lamp12.
    EXPECT_TRUE(places.contains({"lamp1", 2}));
    EXPECT_FALSE(places.contains({"lamp", 12}));

    const int seed = RandomSeed(classic[0], nullptr);
    EXPECT_EQ(RandomSeed(classic[0], nullptr), seed);
    // Zero has to count as a given seed, not as a missing one.
    const MapLoadingOptions zero{.RandomSeed = 0};
    EXPECT_EQ(RandomSeed(classic[0], &zero), 0);

    ResetProgress(classic[0]);
    EXPECT_EQ(data->GetText("Game.Trovara.Map.aClassic.Area.near.CollectedItems"), "");
    EXPECT_EQ(CollectedItemsCount(classic[0]), 0);
    // The reset deleted the saved seed, so this call draws another.
    EXPECT_NE(RandomSeed(classic[0], nullptr), seed);
}

TEST_F(WorldProgressTest, AMapIsDoneWhenItsRulesSaySo) {
    Find(classic[0], 2, 0);
    EXPECT_FLOAT_EQ(ProgressPercent(classic[0], 0), 2 / 3.0f);
    EXPECT_EQ(ProgressPercent(classic[0], 7), 0);  // there is no such design
    EXPECT_FALSE(AreAllItemsCollected(classic[0], 0));
    // The third item lies in the far area, so both areas are now complete.
    Find(classic[0], 2, 1);
    EXPECT_TRUE(AreAllItemsCollected(classic[0], 0));

    modes[0].UseSpawnItemsLimit = modes[0].UseInteractableItemsLimit = true;
    modes[0].SpawnItemsLimit = 30;
    modes[0].InteractableItemsLimit = 4;
    // Three finds are short of the smaller limit, 4. Lowering it to 3 finishes the map although 30
    // may be spawned.
    EXPECT_FALSE(AreAllItemsCollected(classic[0], 0));
    modes[0].InteractableItemsLimit = 3;
    EXPECT_TRUE(AreAllItemsCollected(classic[0], 0));
    // The limit is still reached, but an endless mode takes precedence.
    modes[0].HasInfiniteAmountOfItems = true;
    EXPECT_FALSE(AreAllItemsCollected(classic[0], 0));

    SetFailed(classic[0], true);
    EXPECT_TRUE(IsFailed(classic[0]));
    SetStarted(classic[0], true);
    EXPECT_FALSE(IsFailed(classic[0]));
    // From here on a failure is refused, while the one set before the completion was kept until
    // the new start.
    saved::CompletedCount[classic[0].Id].Set(1);
    SetFailed(classic[0], true);
    EXPECT_FALSE(IsFailed(classic[0]));
}

TEST_F(WorldProgressTest, OnlyTheFirstBatchIsPlayed) {
    classic[0].LevelDesignVariants = {{{R"({"Areas": [
        {"Id": "near", "Batches": [{"Collectables": [{"Id": "key"}]}, {"Collectables": [{"Id": "key"}]}]},
        {"Id": "far"}]})"}}};
    // The second batch near is not counted, and the far area without batches asks for nothing, so
    // one find completes the map.
    EXPECT_EQ(TotalItemsCount(classic[0]), 1);
    Find(classic[0], 1, 0);
    EXPECT_TRUE(AreAllItemsCollected(classic[0], 0));
}

TEST_F(WorldProgressTest, TheMainDesignIsConfigured) {
    struct Case {
        const char* Text;
        int Index;
    };
    // An entry that cannot be read is passed over and a later one for the same map still counts;
    // with no usable entry the index is 0.
    const Case cases[] = {{"", 0}, {"aClassic:3, bClassic:1", 3}, {"aClassic:x,  aClassic:2", 2}, {"aClassic:2:1", 0}};
    for (const Case& c : cases) {
        mapVariationsConfig.MapMainVariationIndices = c.Text;
        EXPECT_EQ(MainVariationIndex(classic[0]), c.Index) << c.Text;
    }
    classic[0].LevelDesignVariants.resize(6);
    mapVariationsConfig.MapMainVariationIndices = "aClassic:3";
    // Six designs have the indices 0 to 5. A saved 5 is played, while 6 and -1 lie outside and
    // give way to the configured 3.
    for (const auto& [saved, played] : {std::pair{5, 5}, {6, 3}, {-1, 3}}) {
        saved::Variation["aClassic"].Set(saved);
        EXPECT_EQ(CurrentVariationIndex(classic[0]), played) << saved;
    }

    // Who plays another map's designs has no say of its own.
    pairs.LevelVariantsReference = {"aClassic", &classic[0]};
    pairs.LevelDesignVariants.clear();
    // The three items are those of the referenced classic map, as pairs has no designs left.
    EXPECT_EQ(TotalItemsCount(pairs), 3);
    // Compares addresses: both maps share one content object.
    EXPECT_EQ(&LevelContentOf(pairs, 0, "key"), &LevelContentOf(classic[0], 0));
}

TEST_F(WorldProgressTest, TimersFollowTheLoadThenTheMode) {
    modeTimersConfig.TimeModeMinutes = 8;
    modeTimersConfig.HardModeRvAddSeconds = 60;
    const GameModeData time{.Type = GameMode::Time}, hard{.Type = GameMode::Hard};
    const GameModeData hourglass{.UseHourglassPercentSeconds = true, .HourglassPercentSeconds = 0.25f};
    const MapLoadingOptions none{.TimerSeconds = 0}, ninety{.TimerSeconds = 90}, hundred{.TimerSeconds = 100};
    // Eight minutes of 60 seconds each.
    EXPECT_EQ(TotalTimerSeconds(time, nullptr), 480);
    // A timer of 0 in the options is a value of its own and does not fall back to the mode's time.
    EXPECT_EQ(TotalTimerSeconds(time, &none), 0);
    EXPECT_EQ(SecondsToAdd(hard, nullptr), 60);
    // A quarter of 90 is 22.5, yet 25 is expected, the same as for 100. The share is therefore not
    // simply cut or rounded to the nearest second.
    EXPECT_EQ(SecondsToAdd(hourglass, &ninety), 25);
    EXPECT_EQ(SecondsToAdd(hourglass, &hundred), 25);
}
