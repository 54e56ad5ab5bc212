/*
 * Answers questions about areas, items and pickups by reading the game's entity groups, and keeps
 * no result between calls. Lookups by area id go through AreaById, and IsOnUnlockedArea builds on
 * it. That test in turn decides what Filtered, ItemGroups and ItemsOfGroup drop when locked areas
 * are left out. Lists are returned as separate vectors of entities.
 */
#include "game/map/map_queries.h"

#include <algorithm>
#include <limits>
#include <set>

#include "app/config/config.h"
#include "base/containers/ordered_map.h"
#include "ecs/value_of.h"
#include "game/map/map_records.h"
#include "game/map/pickup_records.h"
#include "game/model/items/collectables_config.h"
#include "game/model/products/consumable_data.h"
#include "game/model/worlds/world_data.h"

namespace {

std::vector<GameEntity> ItemsWhere(const auto& holds) {
    std::vector<GameEntity> items;
    for (const GameEntity item : Game().Group(CollectableItemsMatcher)) {
        if (holds(item)) items.push_back(item);
    }
    return items;
}

// Pickups on locked areas are included, so only the type test decides.
std::vector<GameEntity> PickupsWhere(bool (*isWanted)(ConsumableType)) {
    return Filtered(Game().Group(CollectableConsumablesMatcher).Entities(), LockedAreas::Include,
                    [isWanted](GameEntity pickup) { return isWanted(pickup.Get<CollectableConsumable>().Data->Type); });
}

}  // namespace

GameEntity AreaById(std::string_view id) {
    for (const GameEntity area : Game().Group(AreaMatcher)) {
        if (area.Get<AreaId>().Value == id) return area;
    }
    return {};
}

// Null both when no current area id is set and when no existing area has that id.
GameEntity CurrentArea() {
    const CurrentAreaId* current = Game().Find<CurrentAreaId>();
    return current ? AreaById(current->Value) : GameEntity();
}

// Picks the locked, playable area with the lowest requirement, passing over those already reached
// and discovered. With 10 finds and locked areas needing 5 (discovered), 10 (undiscovered) and 20,
// it returns the one needing 10, and once that is discovered, the one needing 20.
GameEntity NextUnlockableArea(int found) {
    GameEntity next;
    int least = std::numeric_limits<int>::max();
    for (const GameEntity area : Game().Group(AreaMatcher)) {
        if (!area.Has<AreaLocked>() || !area.Get<AreaDataRecord>().Value->IsPlayable) continue;
        const int needed = area.Get<AreaUnlockCollectCountRequirement>().Value;
        // Only a strictly higher requirement is rejected, so on a tie the later area wins.
        if (needed > least || (found >= needed && area.Has<AreaDiscovered>())) continue;
        next = area;
        least = needed;
    }
    return next;
}

int TotalFinds() { return ValueOf<TotalCollectedItemsInAllMaps>(); }
int FoundCount() { return static_cast<int>(Game().Group(CollectedItemsMatcher).Count()); }
int ItemsCount() { return static_cast<int>(Game().Group(CollectableItemsMatcher).Count()); }
int ItemsLeftToFind() { return ItemsCount() - FoundCount(); }

// An area must also be interactive to count as unlocked; lacking AreaLocked is not enough.
bool IsOnUnlockedArea(GameEntity item) {
    const AreaId* id = item.Find<AreaId>();
    const GameEntity area = id ? AreaById(id->Value) : GameEntity();
    return area && Game().Group(UnlockedAreaMatcher).Contains(area);
}

std::vector<GameEntity> ItemsInArea(std::string_view areaId) {
    return ItemsWhere([&](GameEntity item) { return item.Get<AreaId>().Value == areaId; });
}

std::vector<GameEntity> Filtered(std::vector<GameEntity> things, LockedAreas locked, const EntityFilter& filter) {
    std::erase_if(things, [&](GameEntity thing) {
        // The area test comes first, so the filter never sees things dropped for their area. An
        // empty filter must be skipped, as calling one throws.
        return (locked == LockedAreas::Exclude && !IsOnUnlockedArea(thing)) || (filter && !filter(thing));
    });
    return things;
}

std::vector<GameEntity> GetCollectableEventTickets() { return PickupsWhere(IsEventTicketType); }
std::vector<GameEntity> GetCollectablePremiumItems() { return PickupsWhere(IsPremiumItemType); }

bool IsAnyCollectedConsumableActive() { return !Game().Group(CollectedConsumablesMatcher).IsEmpty(); }

std::vector<ItemGroup> ItemGroups(bool onUnlockedAreasOnly) {
    OrderedMap<std::string, std::vector<GameEntity>> byId;
    for (const GameEntity item : Game().Group(CollectableItemsMatcher)) {
        // The entry is created only for an item that passes, so no group comes out empty.
        if (!onUnlockedAreasOnly || IsOnUnlockedArea(item)) byId[item.Get<ItemId>().Value].push_back(item);
    }
    std::vector<ItemGroup> groups;
    for (auto& [id, items] : byId) groups.push_back({id, std::move(items)});
    return groups;
}

std::vector<GameEntity> ItemsOfGroup(std::string_view id) {
    return ItemsOfGroup(id, Config<CollectablesConfig>().ShowOnlyUnlockedAreaItemsOnProgressView);
}

std::vector<GameEntity> ItemsOfGroup(std::string_view id, bool onUnlockedAreasOnly) {
    std::vector<GameEntity> items = Game().FindAllBy<ItemId>(id);
    std::erase_if(items, [=](GameEntity item) {
        return !item.Has<Collectable>() || (onUnlockedAreasOnly && !IsOnUnlockedArea(item));
    });
    return items;
}

// Passes false so that unfound items on locked areas still count, whatever the progress view
// shows.
bool IsGroupComplete(std::string_view id) {
    return std::ranges::all_of(ItemsOfGroup(id, false), [](GameEntity item) { return item.Has<Collected>(); });
}

// One uncollected item makes its whole group open. For items a, a and b with one a unfound, all
// holds 2 ids and open holds 1, giving 1 complete group.
int CompleteGroupsCount() {
    std::set<std::string_view> all, open;
    for (const GameEntity item : Game().Group(CollectableItemsMatcher)) {
        const std::string_view id = item.Get<ItemId>().Value;
        all.insert(id);
        if (!item.Has<Collected>()) open.insert(id);
    }
    return static_cast<int>(all.size() - open.size());
}
