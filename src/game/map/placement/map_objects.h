// Makes the entities of what a level design places. Whoever calls adds where it belongs and what the player has done
// with it; its view is there later in the same frame.
#pragma once

#include "base/math/math.h"
#include "ecs/entity.h"

struct CollectableItemInfo;
struct ConsumableData;
struct ItemData;
struct LevelMaskInfo;
struct MaskData;

// Places are counted from the origin of the area that lies here, or from what carries the thing.
GameEntity CreateItem(const ItemData& item, const CollectableItemInfo& placement, Vec2 area, int index);
GameEntity CreateGenericCollectable(const ItemData& item, const CollectableItemInfo& placement, Vec2 area);
GameEntity CreateMask(const MaskData& mask, const LevelMaskInfo& placement, Vec2 area);

// A booster, ticket or coin that lies about; whoever calls gives it a view.
GameEntity CreatePickup(const ConsumableData& consumable, int amount, Vec3 place);

// Something that appears where a found item lies, or at a place kept free for it, looks and is sorted as that. Nothing
// else will appear there.
void PutInPlaceOf(GameEntity before, GameEntity item);
