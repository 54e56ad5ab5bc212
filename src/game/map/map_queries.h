// What lies on the map in play. An item is whatever can be found; items of one kind are a group, by their id. All that
// count or look for items do it with these, so that everybody counts the same:
//
//     for (const GameEntity item : The<GameContext>().Group(ItemsToFind)) ...
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "ecs/contexts.h"
#include "game/map/area_records.h"
#include "game/map/item_records.h"
#include "game/map/placement_records.h"

inline constexpr auto MapObjects = All<MapObject>().None<Destroyed>();  // items, masks and all else that was placed
inline constexpr auto Collectables = All<Collectable, ItemId>().None<Destroyed>();  // also places for pickups
inline constexpr auto Items = All<Collectable, ItemId>().None<GenericCollectable, Destroyed>();
inline constexpr auto FoundItems = All<Collectable, Collected, ItemId>().None<GenericCollectable, Destroyed>();
inline constexpr auto ItemsToFind = All<Collectable, ItemId>().None<Destroyed, GenericCollectable, Collected>();
inline constexpr auto BoosterTargets =
    All<Collectable, BoosterTarget>().None<Destroyed, GenericCollectable, Collected, IgnoredByHints>();

inline constexpr auto Areas = All<Area>().None<Destroyed>();
inline constexpr auto PlayableAreas = All<Area, AreaInteractive>().None<Destroyed>();
inline constexpr auto UnlockedAreas = All<Area, AreaInteractive>().None<AreaLocked, Destroyed>();

// --- areas; null where there is none

GameEntity AreaById(std::string_view id);
GameEntity CurrentArea();  // under the middle of the screen
GameEntity LastUnlockedArea();

// The one that opens next after so many finds, or has opened and not been shown yet.
GameEntity NextUnlockableArea(int found);

// --- items

int FoundCount();
int ItemsCount();
int ItemsLeftToFind();

// Something in no area lies in a locked one.
bool IsOnUnlockedArea(GameEntity item);
std::vector<GameEntity> ItemsInArea(std::string_view areaId);
std::vector<GameEntity> ItemsToFindOnUnlockedAreas();
// The items to find on unlocked areas or, when none is left, the things there with a FallbackHintTarget.
std::vector<GameEntity> ItemsToHintAt();

struct ItemGroup {
    std::string Id;
    std::vector<GameEntity> Items;
};
// By their first item.
std::vector<ItemGroup> ItemGroups(bool onUnlockedAreasOnly = false);

// Of one group, found or not; where the list of items shows unlocked areas only, those that lie there.
std::vector<GameEntity> ItemsOfGroup(std::string_view id);
std::vector<GameEntity> ItemsOfGroup(std::string_view id, bool onUnlockedAreasOnly);
int FoundInGroup(std::string_view id);
bool IsGroupComplete(std::string_view id);  // also one of which there is nothing
int CompleteGroupsCount();
