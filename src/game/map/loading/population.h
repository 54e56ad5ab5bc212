// Hides the items of the map in play, as its level design, its mode and its seed say. The same seed hides them in the
// same places for ever.
#pragma once

#include <vector>

#include "base/math/random.h"
#include "ecs/entity.h"

struct MapData;

// What the design in play hides in an area; nothing where it is only looked at.
void ChooseDesign(GameEntity area);

// Gives the places of the design other items, in runs of one kind, where the mode wants it. Before the map is
// populated.
void RandomizeGroups(const MapData& map);

// Area by area, so that a map full of things stops no frame. What was found earlier is there as found.
class Population {
public:
    explicit Population(const MapData& map);  // what lay there before goes

    // False when all is there, and those that may move have changed places.
    bool HideNext();

private:
    const MapData& map;
    RandomService random;
    std::vector<GameEntity> areas;
    std::vector<std::vector<int>> places;  // of the design, for each area
    std::size_t next = 0;
};
