/*
 * Checks that a pickup put in place of a found item takes over its appearance and area, keeps its
 * own position, and leaves no place free for another pickup.
 */
#include "game/map/placement/map_objects.h"

#include "game/map/area_records.h"
#include "game/map/pickup_records.h"
#include "game/map/placement_records.h"
#include "game/model/progression/test_worlds.h"

class MapObjectsTest : public TestWorlds {};

TEST_F(MapObjectsTest, NothingAppearsTwiceInOnePlace) {
    // It has every record that PutInPlaceOf requires, but no MapParent, which may be absent.
    const GameEntity found =
        contexts.Game.Create(Collectable{}, Collected{}, ItemId{"key"}, AreaId{"far"}, Angle{30}, ScaleMultiplier{2},
                             SortingLayerRecord{SortingLayer::AboveAll}, SortingOrder{7}, Flipped{true}, Alpha{0.5f},
                             SpriteMaskInteraction{Masking::Inside});
    ASSERT_EQ(contexts.Game.Group(ItemsAvailableToBeUsedForRespawnMatcher).Count(), 1);

    const GameEntity pickup = CreateBaseCollectableEntity({1, 2, 5}, {1, 2});
    PutInPlaceOf(found, pickup);
    EXPECT_EQ(pickup.Get<Position3>().Value, Vec3(1, 2, 5));
    // The local depth is the fixed item depth, not the 5 of the world position.
    EXPECT_EQ(pickup.Get<LocalPosition3>().Value, Vec3(1, 2, -0.01f));
    EXPECT_EQ(pickup.Get<AreaId>().Value, "far");
    EXPECT_EQ(pickup.Get<Angle>().Value, 30);
    EXPECT_EQ(pickup.Get<SortingOrder>().Value, 7);
    EXPECT_EQ(pickup.Get<SpawnedAboveExistingCollectItem>().CollectedItemUsedAsSpwner, found);
    // The found item now carries UnavailableForRespawn, and the pickup is neither collected nor an
    // item with an id.
    EXPECT_TRUE(contexts.Game.Group(ItemsAvailableToBeUsedForRespawnMatcher).IsEmpty());
}
