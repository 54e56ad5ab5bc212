// Requests the flights of flying_records.h for what the player receives. Targets are widgets with these ids, where TYPE
// is the name of a ConsumableType:
//
//                on a map                     at home
//   a booster    UI_Target_Booster_TYPE       UI_Target_Store_TYPE
//   hourglass    UI_Target_GameModes          UI_Target_Store_Hourglass
//   energy       UI_Energy_Target_LevelEnd    UI_Energy_Target
#pragma once

#include <span>
#include <string>

#include "ecs/entity.h"
#include "game/economy/flights/flying_records.h"

struct ProductReward;

FlyingElementInfo FlyingConsumable(const ConsumableData& consumable);  // with the timing used for consumables

GameEntity SpawnFlyingElement(std::string id, FlyingElementInfo info);
GameEntity SpawnFlyingConsumable(const ConsumableData& consumable, FlyingElementInfo info, std::string customId = {});

// These start at the centre of the screen.
void SpawnFlyingBooster(const ConsumableData& booster, Widget button, float delay);
void SpawnFlyingBooster(const ConsumableData& booster, const std::string& targetElementId, float delay);
void SpawnFlyingConsumableFromCenter(const ConsumableData& consumable, float delay);
void SpawnFlyingElementsFromCenter(std::span<const ProductReward> rewards);  // one after another; only consumables fly
