// A pickup: a consumable on the map that the player collects by tapping it.
#pragma once

#include <vector>

#include "ecs/contexts.h"
#include "game/map/item_records.h"

struct ConsumableData;

struct CollectableConsumable {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraCollectableConsumable", .Events = {{On::Added, 192}}};
    const ConsumableData* Data = nullptr;
    int Amount = 0;
};

// The pickup button does not announce this pickup, and it does not hold the spawn timer back.
struct CollectableConsumableIgnoredInUi {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CollectableConsumableIgnoredInUi"};
};

// A pickup appears on a found item or on a spawn point. These two records link both entities, so that no place is used
// twice.
struct UnavailableForRespawn {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "UnavailableForRespawn", .Lookup = ecs::Lookup::Many};
    GameEntity RespawnedEntityAboveCollected;
};
struct SpawnedAboveExistingCollectItem {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SpawnedAboveExistingCollectItem"};
    GameEntity CollectedItemUsedAsSpwner;
};

struct HiddenCoin {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HiddenCoin"};
};

inline constexpr auto CollectableConsumablesMatcher = All<Collectable, CollectableConsumable>().None<Destroyed>();
inline constexpr auto CollectableConsumablesUiTrackedMatcher =
    All<Collectable, CollectableConsumable>().None<Destroyed, CollectableConsumableIgnoredInUi>();
inline constexpr auto CollectedConsumablesMatcher =
    All<Collectable, CollectableConsumable, Collected>().None<Destroyed>();

// The pickups on the map that are event tickets, and those that unlock a premium map.
std::vector<GameEntity> GetCollectableEventTickets();
std::vector<GameEntity> GetCollectablePremiumItems();

// The places where a pickup may appear: found items and free spawn points.
inline constexpr auto ItemsAvailableToBeUsedForRespawnMatcher =
    All<Collectable, Collected, ItemId>().None<UnavailableForRespawn, SpawnedAboveExistingCollectItem, Destroyed>();
inline constexpr auto GenericCollectableItemsMatcher =
    All<Collectable, GenericCollectable, ItemId>()
        .None<UnavailableForRespawn, SpawnedAboveExistingCollectItem, Destroyed>();
