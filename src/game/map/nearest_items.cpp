/*
 * Picks map things by distance from a point and pairs them with others of the same id.
 * NearestAmong receives what a matcher selected, replaces an empty selection with fallback
 * targets, then filters, sorts and caps it. WithPartners takes such a list and puts a partner
 * after each item. HighPriorityHintTargets stands apart and does no distance search.
 */
#include "game/map/nearest_items.h"

#include <algorithm>

#include "base/core/log.h"

static const Logger logger{"NearestItems"};

std::vector<GameEntity> NearestAmong(std::vector<GameEntity> candidates, Vec3 point, const NearestSearch& search) {
    constexpr auto fallbacks = All<Collectable, FallbackHintTarget>().None<Destroyed, GenericCollectable, Collected>();
    if (candidates.empty()) candidates = GetUncollectedCollectables(fallbacks);
    // Locked areas are let through here because the candidates were already chosen by area;
    // excluding them would empty a search that names a locked area.
    std::vector<GameEntity> items = Filtered(std::move(candidates), LockedAreas::Include, search.Filter);
    const auto distance = [point](GameEntity item) { return Distance(item.Get<Position3>().Value, point); };
    std::erase_if(
        items, [&](GameEntity item) { return distance(item) < search.MinRadius || distance(item) > search.MaxRadius; });
    // The sort is not stable, so things at equal distance come in no fixed order.
    std::ranges::sort(items, {}, distance);

    std::vector<GameEntity> nearest;
    for (const GameEntity item : items) {
        // The cast keeps the comparison signed, so a Most of zero or less gives an empty result.
        if (static_cast<int>(nearest.size()) >= search.Most) break;
        // A null id means that the thing is taken without a check for duplicates; things without
        // an ItemId come under this too.
        const ItemId* id = search.OneOfEachKind && !item.Has<FallbackHintTarget>() ? item.Find<ItemId>() : nullptr;
        const bool isKnown = id && std::ranges::any_of(nearest, [&](GameEntity other) {
                                 const ItemId* otherId = other.Find<ItemId>();
                                 return otherId && otherId->Value == id->Value;
                             });
        if (!isKnown) nearest.push_back(item);
    }
    return nearest;
}

GameEntity FindMatchingCollectable(GameEntity item) {
    if (!item.Has<ItemId>()) return {};
    // With three or more of a kind, the partner is the first one this query yields, not the
    // nearest.
    for (const GameEntity other : ItemsOfGroup(item.Get<ItemId>().Value, false)) {
        if (other != item && Game().Group(CollectableItemsMatcher).Contains(other)) return other;
    }
    return {};
}

std::vector<GameEntity> WithPartners(const std::vector<GameEntity>& items) {
    std::vector<GameEntity> pairs;
    for (const GameEntity item : items) {
        const GameEntity other = FindMatchingCollectable(item);
        if (other) {
            pairs.insert(pairs.end(), {item, other});
        } else {
            logger.Error("Can't find matching pair for {}", item.Has<ItemId>() ? item.Get<ItemId>().Value : "");
        }
    }
    return pairs;
}

std::vector<GameEntity> HighPriorityHintTargets() {
    constexpr auto targets =
        All<Collectable, HighPriorityHintTarget>().None<Destroyed, GenericCollectable, Collected, HintTarget>();
    std::vector<GameEntity> items = Game().Group(targets).Entities();
    // Without a single unlocked area, the list is returned whole.
    if (!Game().Group(UnlockedAreaMatcher).IsEmpty()) {
        std::erase_if(items, [](GameEntity item) { return !IsOnUnlockedArea(item); });
    }
    return items;
}
