// Finds the things nearest to a point, for boosters, hints and tutorials:
//
//   GetNearestCollectables(Vec3(SeenByPlayer().Centre()), {.Most = 3, .OneOfEachKind = true}, BoosterTargetsMatcher);
#pragma once

#include <limits>
#include <string>
#include <vector>

#include "base/math/math.h"
#include "game/map/map_queries.h"

struct NearestSearch {
    int Most = 1;
    std::string Area;                                                         // empty: all unlocked areas
    float MinRadius = 0, MaxRadius = std::numeric_limits<float>::infinity();  // both inclusive
    EntityFilter Filter;
    bool OneOfEachKind = false;  // does not apply to things with a FallbackHintTarget
};

// The parts of the searches below that do not depend on the matcher.
std::vector<GameEntity> NearestAmong(std::vector<GameEntity> candidates, Vec3 point, const NearestSearch& search);
std::vector<GameEntity> WithPartners(const std::vector<GameEntity>& items);

// Nearest first. If the matcher selects nothing there, the things with a FallbackHintTarget on unlocked areas are
// searched instead. The filter is applied after that choice.
template <class Matcher = UncollectedItems>
std::vector<GameEntity> GetNearestCollectables(Vec3 point, const NearestSearch& search = {}, Matcher matcher = {}) {
    return NearestAmong(search.Area.empty() ? GetUncollectedCollectables(matcher)
                                            : GetUncollectedCollectablesByArea(search.Area, matcher),
                        point, search);
}

// Without an area in the search, it takes the one under the middle of the screen.
template <class Matcher = UncollectedItems>
std::vector<GameEntity> GetNearestCollectablesByArea(Vec3 point, NearestSearch search = {}, Matcher matcher = {}) {
    if (search.Area.empty()) search.Area = Game().Get<CurrentAreaId>().Value;
    return GetNearestCollectables(point, search, matcher);
}

// One item of each kind, each followed by its partner, which may be anywhere.
template <class Matcher = UncollectedItems>
std::vector<GameEntity> GetNearestPairs(Vec3 point, NearestSearch search = {}, Matcher matcher = {}) {
    search.OneOfEachKind = true;
    return WithPartners(GetNearestCollectables(point, search, matcher));
}
GameEntity FindMatchingCollectable(GameEntity item);  // null if it has no partner

// Returns those on unlocked areas, as long as there are any.
std::vector<GameEntity> HighPriorityHintTargets();
