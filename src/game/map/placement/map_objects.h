// Creates the entities that a level design places. The caller adds the area and the saved progress; the view is created
// later in the same frame.
#pragma once

#include <optional>

#include "base/math/math.h"
#include "ecs/entity.h"

struct CollectableItemInfo;
struct ItemData;
struct LevelMaskInfo;
struct MaskData;

// Positions are relative to `area`, the area's origin, or to the thing's parent.
std::optional<Vec3> WorldPositionOf(const CollectableItemInfo& placement, Vec2 area);  // none if its parent is missing
GameEntity CreateItem(const ItemData& item, const CollectableItemInfo& placement, Vec2 area, int index);
GameEntity CreateGenericCollectable(const ItemData& item, const CollectableItemInfo& placement, Vec2 area);
GameEntity CreateMask(const MaskData& mask, const LevelMaskInfo& placement, Vec2 area);

// Creates something to collect that is not an item of the list. The caller must give it a view.
GameEntity CreateBaseCollectableEntity(Vec3 inWorld, Vec2 local);

// Gives `item` the placement and sorting of a found item or spawn point, and marks that place as used.
void PutInPlaceOf(GameEntity before, GameEntity item);
