// What boosters, hints and tutorials point at: the nearest of some items.
//
//     Nearest(ItemsToFindOnUnlockedAreas(), Vec3(SeenByPlayer().Centre()), {.Most = 3, .OneOfEachKind = true});
#pragma once

#include <limits>
#include <vector>

#include "base/math/math.h"
#include "ecs/entity.h"

struct NearestSearch {
    int Most = 1;
    float MinRadius = 0, MaxRadius = std::numeric_limits<float>::infinity();  // what lies exactly there counts
    bool OneOfEachKind = false;
};
std::vector<GameEntity> Nearest(std::vector<GameEntity> items, Vec3 point, const NearestSearch& search);

// Each of them followed by its other half, wherever that lies.
std::vector<GameEntity> NearestPairs(std::vector<GameEntity> items, Vec3 point, NearestSearch search);
GameEntity OtherHalf(GameEntity item);  // null when it is alone

// On unlocked areas, as long as there are some.
std::vector<GameEntity> HighPriorityHintTargets();
