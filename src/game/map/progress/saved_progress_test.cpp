/*
 * Runs the saving system against a real store in a temporary folder, with entities made by hand in
 * place of a loaded map. It follows one map through finds in two areas, the clearing of its items
 * and its completion, running the system by hand after each step.
 */
#include "game/map/progress/saved_progress.h"

#include "base/files/temporary_folder.h"
#include "engine/store/store.h"
#include "game/map/item_records.h"
#include "game/map/map_records.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

#include <gtest/gtest.h>

TEST(SavedProgress, AnAreaIsSavedWithAllThatWasFoundThere) {
    const TemporaryFolder folder;
    {
        Store store(folder.Path);
        UserData data(store);
        const Provide<UserData> here{data};
        Contexts contexts;
        GameContext& game = contexts.Game;
        const MapData park{.Id = "park"};
        game.Add(MapDataRecord{&park});
        game.Set<MapPopulated>(true);
        const auto hide = [&](const char* id, int index, const char* area) {
            return game.Create(Collectable{}, ItemId{id}, CollectableIndex{index}, CollectableOriginalAreaId{area});
        };
        // Two areas are used to show that a find is saved only with its own.
        const GameEntity bell = hide("bell", 0, "lawn"), key = hide("key", 1, "lawn"), crown = hide("crown", 2, "fair");
        AreaCollectedItemsUserDataSystem system;

        key.Set<Collected>(true);
        crown.Set<Collected>(true);
        system.Execute();
        bell.Set<Collected>(true);
        system.Execute();
        // "key" stands before "bell" although it was created later, so the list has the order of
        // the finds. It also shows that the second save kept the first find.
        EXPECT_EQ(CollectedItems("park", "lawn"), (std::vector<CollectedItemData>{{"key", 1}, {"bell", 0}}));
        EXPECT_EQ(CollectedItems("park", "fair"), (std::vector<CollectedItemData>{{"crown", 2}}));

        // A find in the frame in which the map is cleared must not empty the saved list.
        hide("ball", 4, "lawn").Set<Collected>(true);
        game.Set<MapPopulated>(false);
        for (const GameEntity thing : game.Group(All<Collectable>())) thing.Set<Destroyed>(true);
        system.Execute();
        // Every item is destroyed by now, so a save would have written an empty list. The missing
        // MapPopulated stops it.
        EXPECT_EQ(CollectedItems("park", "lawn").size(), 2);
        game.Set<MapPopulated>(true);

        // The last find completes the map, whose finds are then cleared for the next round.
        const GameEntity last = hide("ball", 3, "fair");
        last.Set<Collected>(true);
        game.Set<MapComplete>(true);
        ClearCollectedItems("park", "fair");
        // "ball" is collected and still exists, so only MapComplete keeps it from being written
        // back into the cleared list.
        system.Execute();
        EXPECT_TRUE(CollectedItems("park", "fair").empty());
    }
}
