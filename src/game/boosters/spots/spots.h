// Puts extra things on a map that is being played: pickups, hidden coins, the items of a quest. They have no places of
// their own, but take a free spot: where an item was found, or a generic spot of the level design.
//
//   const GameEntity token = TrySpawnCollectableOnGenericOrReusableSpawner("BattlePassToken", {.IsIgnored = true});
//   if (token) token.Add(MyRecord{});   // marks it; Added<Collected> tells of its find
//   token.Set<Destroyed>(true);         // removes it, as the end of the map does
//
// A spot is free again once its thing is collected or destroyed. README.md tells how to author such a thing.
#pragma once

#include <string>
#include <vector>

#include "ecs/reactive.h"

struct ItemData;

// How hints treat a thing.
struct HintRole {
    bool IsHighPriority = false, IsIgnored = false;
};

// The free spots, in random order.
std::vector<GameEntity> GetAllGenericOrReusableSpawners(bool unlockedAreasOnly);
// Counts them without drawing random numbers.
int FreeSpotsCount(bool unlockedAreasOnly);
GameEntity RandomFreeSpot();  // in an unlocked area; null if there is none

// These return the new entity, whose view exists already, or null if nothing was placed.
GameEntity TrySpawnCollectableOnGenericOrReusableSpawner(const std::string& templateName, GameEntity spot,
                                                         HintRole hints);
GameEntity TrySpawnCollectableOnGenericOrReusableSpawner(const std::string& templateName,
                                                         HintRole hints);  // on a random free spot
// Uses the item's template, and shows the item's icon if the template's first sprite has no picture. The entity gets an
// ItemDataRecord but no ItemId, so it does not count for the map.
GameEntity TrySpawnCollectableOnGenericOrReusableSpawner(const ItemData& item, GameEntity spot, HintRole hints);

// For the things of quests, which hints ignore. Places as many as there are free spots in the unlocked areas.
std::vector<GameEntity> PlaceQuestThings(const ItemData& item, int count);
// Destroys a collected thing once its effect has played.
void RemoveFoundThing(GameEntity thing);

// All extra things that are still to be collected.
std::vector<GameEntity> ExtraThingsOnMap();

// Frees the spots of things that were collected or destroyed.
class ResetUnavailableForRespawnSystem : public Reactive {
public:
    ResetUnavailableForRespawnSystem();
};
