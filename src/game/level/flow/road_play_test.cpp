// Every world, played to its end.
#include <gtest/gtest.h>

#include <array>
#include <map>

#include "app/data/wallet.h"
#include "app/systems/game_switcher_service.h"
#include "base/files/files.h"
#include "engine/input/input.h"
#include "engine/scene/objects.h"
#include "engine/scene/stage.h"
#include "game/economy/coins/coins_service.h"
#include "game/level/navigation/home_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"
#include "testing/play_script.h"
#include "testing/test_game.h"

namespace {

// Compares addresses and not ids, so a test's own copy of a map counts as a different map.
bool IsPlaying(const MapData& map) { return CurrentMap() == &map && Game().Has<MapPopulated>(); }

// As a tap does; false when nothing is left on the open areas.
bool FindNext(TestGame& game) {
    // Asked for anew at each call, so items of an area that the last find has opened are included.
    const std::vector<GameEntity> items = ItemsToFindOnUnlockedAreas();
    if (items.empty()) return false;
    items.front().Set<CollectableClicked>(true);
    game.Runs.Frame();
    return true;
}

// One line per find with its area, item and index, such as "fair crown 2". They are sorted because
// the order of the entities may differ after the map is loaded again.
std::vector<std::string> Finds() {
    std::vector<std::string> finds;
    for (const GameEntity item : Game().Group(CollectedItemsMatcher)) {
        finds.push_back(fmt::format("{} {} {}", item.Get<AreaId>().Value, item.Get<ItemId>().Value,
                                    item.Get<CollectableIndex>().Value));
    }
    std::ranges::sort(finds);
    return finds;
}

TEST(Play, WorldsOpenOneAfterTheOtherAndFindsAreKept) {
    const TemporaryFolder folder;
    // League-ups and new areas pay coins too, but only those of the maps are counted here.
    WriteFile(folder.Path / "remote.json", R"({"TrovaraHuntRaceLeaderboard_UnlockAtCollectedAmount": 1000,
                                               "Trovara_MinimumTotalItemCollectedForNewAreaMultiplier": 1000})");
    auto game = std::make_unique<TestGame>(folder.Path);
    int coins = 100;  // a new player starts with these
    ASSERT_TRUE(game->RunUntilPlaying());

    const std::size_t worlds = WorldsOnProgression(ProgressionType::Default).size();
    EXPECT_GE(worlds, 5);
    for (std::size_t i = 0; i < worlds; ++i) {
        // The world is looked up again by its id wherever it is needed, because the first round
        // replaces the whole game and a pointer to the old one's assets would not survive that.
        const std::string id = WorldsOnProgression(ProgressionType::Default)[i]->Id;
        SCOPED_TRACE(id);
        const auto map = [&]() -> const MapData& { return *ClassicMap(*FindWorld(id)); };
        EXPECT_TRUE(IsUnlocked(map()));
        // The first world may already be open when the game starts.
        if (!IsPlaying(map())) RequestMap(map(), "test", "progression");
        ASSERT_TRUE(game->RunUntil([&] { return IsPlaying(map()); }));

        for (int find = 0; find < 20; ++find) ASSERT_TRUE(FindNext(*game));
        const std::vector<std::string> finds = Finds();
        EXPECT_EQ(finds.size(), 20);
        EXPECT_EQ(CollectedItemsCount(map()), 19);  // the last one a moment later

        if (i == 0) {
            // A player who has never been home begins where the last game ended.
            game->Runs.Quit();
            // Quit only asks for the end; Run then carries it out before the game is destroyed.
            game->Runs.Run();
            // The old game must be gone first. A plain assignment would build the new one while
            // the old one still exists.
            game.reset();
            game = std::make_unique<TestGame>(folder.Path);
        } else {
            // Gives the twentieth find the frame it needs to be counted before the map is left.
            game->Runs.Frame();
            Game().Create(HomeRequest{});
            ASSERT_TRUE(game->RunUntil([] { return !CurrentMap() && Game().Group(AreaMatcher).IsEmpty(); }));
            RequestMap(map(), "test", "progression");
        }
        // A game that has just been created may have neither wallet nor context yet. They are
        // checked first, because IsPlaying already uses the context.
        ASSERT_TRUE(game->RunUntil([&] { return Maybe<Wallet>() && Maybe<GameContext>() && IsPlaying(map()); }));
        // The same finds must come back, not just the same number of them.
        EXPECT_EQ(Finds(), finds);

        while (FindNext(*game)) {
        }
        EXPECT_EQ(ItemsLeftToFind(), 0);
        EXPECT_TRUE(Game().Has<MapComplete>());
        EXPECT_EQ(CompletedCount(map()), 1);
        // The expected balance grows inside the check and carries over: 200 after the first world,
        // 300 after the second.
        EXPECT_EQ(MainCurrencyBalance(), coins += 100);
    }
}

// Objects, sprites and entities, when it is played.
std::array<std::size_t, 3> SizeOf(TestGame& game, const MapData& map) {
    RequestMap(map, "test", "progression");
    // An ASSERT cannot be used in a function that returns a value, so a map that fails to load is
    // reported and the counting goes on.
    EXPECT_TRUE(game.RunUntil([&] { return IsPlaying(map); })) << map.Id;
    for (int frame = 0; frame < 120; ++frame) game.Runs.Frame();  // until the loading screen has gone
    return {static_cast<std::size_t>(The<Objects>().Count()), The<Stage>().Sprites().Count(), Game().Entities().size()};
}

TEST(Play, TheStartScreenCanBeLeftOut) {
    const TemporaryFolder folder;
    // The script has no go-on, so it passes only if the game reaches its own interface without a
    // tap.
    WriteFile(folder.Path / "remote.json", R"({"Trovara_EnableTapToPlayOnFirstLaunch": false})");
    EXPECT_TRUE(PlayScript("wait-for \"Trovara GameUi\"\nquit", folder.Path));
}

TEST(Play, MapsLeaveNothingBehind) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    std::map<std::string, std::array<std::size_t, 3>> before;
    // Each round overwrites the sizes of the one before, so the third is compared with the second.
    for (int round = 0; round < 3; ++round) {
        // The game begins anew, at first while the tutorial speaks.
        The<GameSwitcherService>().SwitchGame("Trovara");
        // The switch needs a moment to begin. Without these frames, the wait below could be
        // satisfied by the map of the game that is being left.
        game.Runs.Frame();
        game.Runs.Frame();
        ASSERT_TRUE(game.RunUntil([] { return Game().Has<MapPopulated>(); }));
        for (const WorldData* world : WorldsOnProgression(ProgressionType::Default)) {
            const auto size = SizeOf(game, *ClassicMap(*world));
            // In the first round pools may still grow.
            if (round == 2) EXPECT_EQ(size, before[world->Id]) << world->Id;
            before[world->Id] = size;
        }
    }
}

bool IsHome() {
    const GameContext& game = Game();
    // The map, a running load and the areas must all be gone, and the play button must be within
    // reach of a tap, which it is not while something covers it.
    return !CurrentMap() && !game.Has<LevelLoading>() && game.Group(AreaMatcher).IsEmpty() &&
           The<Interface>().FindToTap("Trovara MainMenu/Play");
}

TEST(Play, ALoadCanBeLeftAtAnyMoment) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());
    saved::TutorialDone["Intro"].Set(true);  // it would be there the first time only
    const MapData& harbour = *ClassicMap(*FindWorld("harbour"));
    // The size before all the interrupted loads, to be compared at the end.
    const auto size = SizeOf(game, harbour);
    // Leaves a load after 0, 2, 4 and so on up to 44 frames, to hit its different stages.
    for (int frames = 0; frames < 45; frames += 2) {
        // Multiples of 4 load the harbour and the counts between them the park, so the two maps
        // alternate.
        RequestMap(*ClassicMap(*FindWorld(frames % 4 ? "park" : "harbour")), "test", "progression");
        for (int frame = 0; frame < frames; ++frame) game.Runs.Frame();
        Game().Create(HomeRequest{});
        EXPECT_TRUE(game.RunUntil(IsHome)) << frames;
    }
    EXPECT_EQ(SizeOf(game, harbour), size);
}

TEST(Play, ALoadThatFailsOffersTheWaysOn) {
    const TemporaryFolder folder;
    TestGame game(folder.Path);
    ASSERT_TRUE(game.RunUntilPlaying());

    // The map and one area are copied, so the broken template does not touch the shared assets.
    // The copied map then refers to the copied area.
    MapData map = *ClassicMap(*FindWorld("harbour"));
    AreaData area = *map.Areas[1];
    map.Areas[1] = {"broken", &area};
    // Keeps the real key, with which the last try succeeds.
    const std::string scenery = std::exchange(area.AreaTemplateRef.Key, "nowhere");
    const auto canTryAgain = [] { return bool(The<Interface>().FindToTap("TryAgain")); };
    // Presses and releases at the centre of the widget as a finger would, then leaves three frames
    // for the reaction.
    const auto tap = [&](const char* widget) {
        const Widget found = The<Interface>().FindToTap(widget);
        The<Input>().Press(0, found.Owner()->OwnCanvas().ToScreen(found.Centre()));
        The<Input>().Release(0, found.Owner()->OwnCanvas().ToScreen(found.Centre()));
        for (int frame = 0; frame < 3; ++frame) game.Runs.Frame();
    };

    // Two finds in the area that will not load. They must outlast each failure.
    SetCollectedItems(map.Id, area.Id, {{"bell", 0}, {"key", 1}});
    const auto failToLoad = [&] {
        Game().Set<MapComplete>(true);  // as after a map that was played to its end
        RequestMap(map, "test", "progression");
        ASSERT_TRUE(game.RunUntil(canTryAgain));
    };
    failToLoad();
    tap("GoHome");
    EXPECT_TRUE(game.RunUntil(IsHome));
    EXPECT_EQ(CollectedItemsCount(map), 2);

    // The first new try meets the same broken template and must offer the choice again. Only then
    // is the key restored, and the next try must lead into the map.
    failToLoad();
    tap("TryAgain");
    ASSERT_TRUE(game.RunUntil(canTryAgain));
    EXPECT_EQ(CollectedItemsCount(map), 2);
    area.AreaTemplateRef.Key = scenery;
    tap("TryAgain");
    EXPECT_TRUE(game.RunUntil([&] { return IsPlaying(map); }));
    // Exactly three areas, so the failed tries have left none of theirs behind.
    EXPECT_EQ(Game().Group(AreaMatcher).Count(), 3);
}

}  // namespace
