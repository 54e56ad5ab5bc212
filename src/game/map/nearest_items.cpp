#include "game/map/nearest_items.h"

#include <algorithm>

#include "base/core/log.h"
#include "game/map/map_queries.h"

static const Logger logger{"NearestItems"};

std::vector<GameEntity> Nearest(std::vector<GameEntity> items, Vec3 point, const NearestSearch& search) {
    const auto distance = [point](GameEntity item) { return Distance(item.Get<Position3>().Value, point); };
    std::erase_if(
        items, [&](GameEntity item) { return distance(item) < search.MinRadius || distance(item) > search.MaxRadius; });
    std::ranges::sort(items, {}, distance);

    std::vector<GameEntity> nearest;
    for (const GameEntity item : items) {
        if (static_cast<int>(nearest.size()) >= search.Most) break;
        const ItemId* id = search.OneOfEachKind ? item.Find<ItemId>() : nullptr;
        const bool isKnown = id && std::ranges::any_of(nearest, [&](GameEntity other) {
                                 const ItemId* otherId = other.Find<ItemId>();
                                 return otherId && otherId->Value == id->Value;
                             });
        if (!isKnown) nearest.push_back(item);
    }
    return nearest;
}

GameEntity OtherHalf(GameEntity item) {
    for (const GameEntity other : ItemsOfGroup(item.Get<ItemId>().Value, false)) {
        if (other != item) return other;
    }
    return {};
}

std::vector<GameEntity> NearestPairs(std::vector<GameEntity> items, Vec3 point, NearestSearch search) {
    search.OneOfEachKind = true;
    std::vector<GameEntity> pairs;
    for (const GameEntity item : Nearest(std::move(items), point, search)) {
        const GameEntity other = OtherHalf(item);
        if (other) {
            pairs.insert(pairs.end(), {item, other});
        } else {
            logger.Error("Can't find matching pair for {}", item.Get<ItemId>().Value);
        }
    }
    return pairs;
}

std::vector<GameEntity> HighPriorityHintTargets() {
    constexpr auto targets =
        All<Collectable, HighPriorityHintTarget>().None<Destroyed, GenericCollectable, Collected, HintTarget>();
    std::vector<GameEntity> items = The<GameContext>().Group(targets).Entities();
    if (!The<GameContext>().Group(UnlockedAreaMatcher).IsEmpty()) {
        std::erase_if(items, [](GameEntity item) { return !IsOnUnlockedArea(item); });
    }
    return items;
}
