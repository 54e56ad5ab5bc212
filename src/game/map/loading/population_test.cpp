/*
 * Checks that a map gets the same layout when it is loaded again with finds in its saves and its
 * areas created in another order. The fixture keeps the store, the map and the items, while Load()
 * replaces the contexts and populates them anew, so finds reach the second load through the saved
 * data. Layout() turns the placed items into text that can be compared.
 */
#include "game/map/loading/population.h"

#include <gtest/gtest.h>

#include <optional>
#include <set>

#include "app/config/test_config.h"
#include "app/data/user_data.h"
#include "base/files/temporary_folder.h"
#include "base/math/random.h"
#include "engine/store/store.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/progress/saved_progress.h"
#include "game/model/config/trovara_config.h"
#include "game/model/items/collectables_config.h"
#include "game/model/items/item_data.h"
#include "game/model/levels/area_unlocks_config.h"
#include "game/model/levels/level_design.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/map_variations_config.h"
#include "game/model/worlds/world_data.h"

namespace {

// Two areas, in each of which three kinds of things lie twice.
class PopulationTest : public testing::Test {
protected:
    PopulationTest() {
        store.emplace(folder.Path);
        data.emplace(*store);
        here.emplace(*data);
        // The map refers to the fixture's mode, so assigning mode in a test changes the rules of
        // this map.
        map.GameMode = {"Mode", &mode};
        for (const char* id : {"bell", "crown", "key"}) items.push_back({.Id = id});
    }
    ~PopulationTest() override {
        // Torn down in reverse, as each was built from the one before.
        here.reset();
        data.reset();
        store.reset();
    }

    // As after a start of the game, whichever area was read first.
    void Load(std::vector<int> order) {
        contexts.reset();
        contexts.emplace();
        GameContext& game = contexts->Game;
        game.Add(MapDataRecord{&map});
        game.Add(MapOptions{});
        MapItemsData known;
        for (const ItemData& item : items) known.Value.emplace(item.Id, &item);
        game.Add(std::move(known));
        for (const int index : order) {
            auto content = std::make_shared<AreaContentData>();
            // i % 3 lays bell, crown, key, bell, crown, key at x = 0 to 5.
            for (int i = 0; i < 6; ++i) {
                content->Batches[0].Collectables.push_back(
                    {.Id = items[i % 3].Id, .Position = {static_cast<float>(i), 0, 0}, .SkipShuffle = false});
            }
            // The second area begins at x = 100, so its items at 100 to 105 cannot be taken for
            // those of the first at 0 to 5.
            game.Create(Area{}, AreaInteractive{}, AreaId{areas[index].Id}, AreaIndex{index},
                        AreaDataRecord{&areas[index]}, AreaBatchIndex{0}, AreaContentDataRecord{content},
                        Position3{{100.0f * static_cast<float>(index), 0, 0}});
        }
        // Comes before the Population, whose constructor already counts and chooses the
        // placements.
        if (mode.RandomizeGroups) RandomizeGroups(map);
        Population population(map);
        while (population.HideNext()) {
        }
        game.Set<MapPopulated>(true);
        game.CleanUp();  // from now on, finds are new ones
    }

    // "bell@3": what can be seen where; "!" if it was found.
    std::multiset<std::string> Layout() const {
        // A multiset, because the order of the entities may differ between loads while two equal
        // items at one spot must still count twice.
        std::multiset<std::string> all;
        for (const GameEntity item : contexts->Game.Group(CollectableItemsMatcher)) {
            all.insert(fmt::format("{}@{}{}", item.Get<ItemId>().Value, item.Get<Position3>().Value.X,
                                   item.Has<Collected>() ? "!" : ""));
        }
        return all;
    }

    TemporaryFolder folder;
    std::optional<Store> store;
    std::optional<UserData> data;
    std::optional<Provide<UserData>> here;
    Provided<RandomServices> random{7};
    TestConfig<TrovaraConfig> config;
    TestConfig<AreaUnlocksConfig> areaUnlocksConfig;
    TestConfig<CollectablesConfig> collectablesConfig;
    TestConfig<MapVariationsConfig> mapVariationsConfig;
    GameModeData mode;
    AreaData areas[2] = {{.Id = "lawn"}, {.Id = "fair"}};
    std::vector<ItemData> items;
    MapData map{.Id = "park", .Areas = {{"lawn", &areas[0]}, {"fair", &areas[1]}}};
    std::optional<Contexts> contexts;
};

TEST_F(PopulationTest, IsTheSameAfterARestartWithAllFinds) {
    struct Case {
        const char* Name;
        GameModeData Mode;
        std::size_t Items;
    };
    const Case cases[] = {
        {"all of the design", {}, 12},
        {"a limit", {.UseSpawnItemsLimit = true, .SpawnItemsLimit = 7}, 7},
        {"some are scenery", {.UseInteractableItemsLimit = true, .InteractableItemsLimit = 8}, 8},
        {"other kinds", {.RandomizeGroups = true, .MinRandomGroupSize = 1, .MaxRandomGroupSize = 3}, 12},
        {"pairs", {.HasPairGameplay = true}, 12},
    };
    for (const Case& c : cases) {
        mode = c.Mode;
        // Finds are saved under the map's id, so a new id for each case keeps them apart.
        map.Id = c.Name;
        Load({0, 1});
        EXPECT_EQ(Layout().size(), c.Items) << c.Name;
        {
            AreaCollectedItemsUserDataSystem saves;
            int next = 0;
            for (const GameEntity item : contexts->Game.Group(CollectableItemsMatcher)) {
                // Marks items 0, 3, 6 and 9 of 12, so both found and unfound ones have to come
                // back.
                if (next++ % 3 == 0) item.Set<Collected>(true);
            }
            saves.Execute();
        }
        const auto before = Layout();
        Load({1, 0});
        EXPECT_EQ(Layout(), before) << c.Name;
    }
}

}  // namespace
