// Packs the jumble's board with items, and fills the hole that a found item leaves. An item's size is that of its icon,
// so the board's pictures must be loaded.
#pragma once

#include <vector>

#include "game/model/levels/level_design.h"
#include "game/model/levels/level_generator.h"

struct ItemData;

class LevelGeneratorJumble : public LevelGenerator {
public:
    AreaContentData Generate(const AreaContentData& drawn, const AreaData& area,
                             const ItemListData& items) const override;
    // The placements of a whole board, around the origin.
    std::vector<CollectableItemInfo> PackBoard(std::vector<const ItemData*> items) const;
    // Placements within the hole that `found` has left, in its coordinates. There may be several. The same thing again
    // would look as if it had not been found, so where all others are too large, one of them is made smaller.
    std::vector<CollectableItemInfo> ReplaceItem(const Rect& hole, const ItemData& found,
                                                 std::vector<const ItemData*> items) const;
};

template <class F>
void Fields(F&, LevelGeneratorJumble&) {}

// The bounds of an item's picture in world units, when it lies at this place with this scale.
Rect JumbleItemBounds(const ItemData& item, Vec2 centre, float scale);
