// Places the items of the current map according to its level design, mode and seed. The same seed must always give the
// same placement.
#pragma once

#include <vector>

#include "base/math/random.h"
#include "ecs/entity.h"

struct MapData;

// Assigns the area its part of the current level design. An area that is not playable gets none.
void ChooseDesign(GameEntity area);

// If the mode asks for it, assigns other items to the design's placements, in runs of one kind. Call it before the map
// is populated.
void RandomizeGroups(const MapData& map);

// Places the items one area at a time, so that no frame takes too long. Items found earlier are created as collected.
class Population {
public:
    explicit Population(const MapData& map);  // removes the objects placed before

    // Populates the next area. Returns false once all areas are done and the movable items are shuffled.
    bool HideNext();

private:
    const MapData& map;
    RandomService random;
    std::vector<GameEntity> areas;
    std::vector<std::vector<int>> places;  // the chosen placement indices of each area
    std::size_t next = 0;
};
