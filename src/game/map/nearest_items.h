// Finds the items nearest to a point, for boosters, hints and tutorials:
//
//   Nearest(ItemsToFindOnUnlockedAreas(), Vec3(SeenByPlayer().Centre()), {.Most = 3, .OneOfEachKind = true});
#pragma once

#include <limits>
#include <vector>

#include "base/math/math.h"
#include "ecs/entity.h"

struct NearestSearch {
    int Most = 1;
    float MinRadius = 0, MaxRadius = std::numeric_limits<float>::infinity();  // both inclusive
    bool OneOfEachKind = false;
};
std::vector<GameEntity> Nearest(std::vector<GameEntity> items, Vec3 point, const NearestSearch& search);

// Like Nearest, but each item is followed by its partner, at any distance.
std::vector<GameEntity> NearestPairs(std::vector<GameEntity> items, Vec3 point, NearestSearch search);
GameEntity OtherHalf(GameEntity item);  // null if it has no partner

// Returns those on unlocked areas, as long as there are any.
std::vector<GameEntity> HighPriorityHintTargets();
