// What lies about on a map besides its items: whoever taps it has it.
#pragma once

#include "ecs/contexts.h"
#include "game/map/item_records.h"

struct ConsumableData;

struct CollectableConsumable {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraCollectableConsumable", .Events = {{On::Added, 192}}};
    const ConsumableData* Data = nullptr;
    int Amount = 0;
};

// It lies where a found item did, or where a design keeps a place free. Both know each other, so that no place serves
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

inline constexpr auto Pickups = All<Collectable, CollectableConsumable>().None<Destroyed>();

// Where something may appear: found items, and the places that designs keep free.
inline constexpr auto FoundItemPlaces =
    All<Collectable, Collected, ItemId>().None<UnavailableForRespawn, SpawnedAboveExistingCollectItem, Destroyed>();
inline constexpr auto FreePlaces = All<Collectable, GenericCollectable, ItemId>()
                                       .None<UnavailableForRespawn, SpawnedAboveExistingCollectItem, Destroyed>();
