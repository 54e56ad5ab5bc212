// Queries about the current map. An item is anything that can be found, and items with the same id form a group. Use
// these matchers and functions so that all code counts alike:
//
//   for (const GameEntity item : Game().Group(UncollectedItemsMatcher)) ...
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "ecs/contexts.h"
#include "game/map/area_records.h"
#include "game/map/item_records.h"
#include "game/map/placement_records.h"

inline constexpr auto ObjectsMatcher = All<MapObject>().None<Destroyed>();  // items, masks and all else that was placed
// Items, pickups and the spawn points of pickups.
inline constexpr auto CollectablesMatcher = All<Collectable>().None<Destroyed>();
inline constexpr auto CollectableItemsMatcher = All<Collectable, ItemId>().None<GenericCollectable, Destroyed>();
inline constexpr auto CollectedItemsMatcher =
    All<Collectable, Collected, ItemId>().None<GenericCollectable, Destroyed>();
inline constexpr auto UncollectedItemsMatcher =
    All<Collectable, ItemId>().None<Destroyed, GenericCollectable, Collected>();
inline constexpr auto BoosterTargetsMatcher =
    All<Collectable, BoosterTarget>().None<Destroyed, GenericCollectable, Collected, IgnoredByHints>();

inline constexpr auto AreaMatcher = All<Area>().None<Destroyed>();
inline constexpr auto PlayableAreaMatcher = All<Area, AreaInteractive>().None<Destroyed>();
inline constexpr auto UnlockedAreaMatcher = All<Area, AreaInteractive>().None<AreaLocked, Destroyed>();

// --- areas; null where there is none

GameEntity AreaById(std::string_view id);
GameEntity CurrentArea();  // under the middle of the screen

// The next area to unlock after `found` finds, or one that is unlocked but not yet shown.
GameEntity NextUnlockableArea(int found);

// --- items

int TotalFinds();  // on all maps since the game was installed; 0 until the player's data is loaded
int FoundCount();
int ItemsCount();
int ItemsLeftToFind();

// An item that belongs to no area counts as locked.
bool IsOnUnlockedArea(GameEntity item);
std::vector<GameEntity> ItemsInArea(std::string_view areaId);

using EntityFilter = std::function<bool(GameEntity)>;  // an empty one accepts everything
using UncollectedItems = decltype(UncollectedItemsMatcher);

// What a matcher selects, by default the items that are still to find:
//
//   GetUncollectedCollectables(BoosterTargetsMatcher, LockedAreas::Include)
enum class LockedAreas { Exclude, Include };
std::vector<GameEntity> Filtered(std::vector<GameEntity> things, LockedAreas locked, const EntityFilter& filter = {});

template <class Matcher = UncollectedItems>
std::vector<GameEntity> GetUncollectedCollectables(Matcher matcher = {}, LockedAreas locked = LockedAreas::Exclude) {
    return Filtered(Game().Group(matcher).Entities(), locked);
}

// The area may be locked.
template <class Matcher = UncollectedItems>
std::vector<GameEntity> GetUncollectedCollectablesByArea(std::string_view areaId, Matcher matcher = {}) {
    return Filtered(Game().Group(matcher).Entities(), LockedAreas::Include,
                    [areaId](GameEntity thing) { return thing.Has<AreaId>() && thing.Get<AreaId>().Value == areaId; });
}

template <class Matcher = UncollectedItems>
std::vector<GameEntity> GetUncollectedCollectablesByGroup(std::string_view groupId, LockedAreas locked,
                                                          const EntityFilter& filter = {}, Matcher matcher = {}) {
    return Filtered(Game().Group(matcher).Entities(), locked, [&](GameEntity thing) {
        return thing.Has<ItemId>() && thing.Get<ItemId>().Value == groupId && (!filter || filter(thing));
    });
}

inline std::vector<GameEntity> ItemsToFindOnUnlockedAreas() { return GetUncollectedCollectables(); }

// Whether a pickup has been collected and its entity still exists.
bool IsAnyCollectedConsumableActive();

struct ItemGroup {
    std::string Id;
    std::vector<GameEntity> Items;
};
// Ordered by each group's first item.
std::vector<ItemGroup> ItemGroups(bool onUnlockedAreasOnly = false);

// The items of a group, found or not. If the items list shows only unlocked areas, so does the first overload.
std::vector<GameEntity> ItemsOfGroup(std::string_view id);
std::vector<GameEntity> ItemsOfGroup(std::string_view id, bool onUnlockedAreasOnly);
bool IsGroupComplete(std::string_view id);  // also true for an empty group
int CompleteGroupsCount();
