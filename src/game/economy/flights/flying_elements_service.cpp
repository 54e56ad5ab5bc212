#include "game/economy/flights/flying_elements_service.h"

#include <algorithm>

#include "app/config/config.h"
#include "base/core/enums.h"
#include "ecs/contexts.h"
#include "engine/canvas/interface.h"
#include "engine/scene/camera.h"
#include "game/economy/flights/flights_config.h"
#include "game/economy/rewards/reward_kinds.h"
#include "game/map/camera/camera_service.h"
#include "game/map/map_service.h"

namespace {

FlyingElementInfo FromCenter(const ConsumableData& consumable, float delay) {
    FlyingElementInfo info = FlyingConsumable(consumable);
    info.StartInWorld = MapCamera().ViewportToWorld({0.5f, 0.5f});
    info.Delay = delay;
    return info;
}

// A booster flies with the icon of its button, even if it has a flying icon.
FlyingElementInfo BoosterFromCenter(const ConsumableData& booster, float delay) {
    FlyingElementInfo info = FromCenter(booster, delay);
    info.Picture = booster.Icon.Key;
    return info;
}

void SpawnFlyingEnergy(const ConsumableData& energy) {
    FlyingElementInfo info = FromCenter(energy, 1);
    info.TargetElementId = IsPlayingMap() ? "UI_Energy_Target_LevelEnd" : "UI_Energy_Target";
    info.ShowTrail = info.HasShine = true;
    info.MoveDelay = info.MoveAnimDuration = 1;
    SpawnFlyingConsumable(energy, std::move(info));
}

}  // namespace

FlyingElementInfo FlyingConsumable(const ConsumableData& consumable) {
    const FlightsConfig& config = Config<FlightsConfig>();
    const ConsumableDisplayData* look = consumable.DisplayData.Get();
    const float seconds = config.FlyingConsumableAnimDuration;
    return {.Picture = look && look->IsFlyingElementDifferent ? look->FlyingElementIcon.Key : consumable.Icon.Key,
            .MoveDelay = 0.5f,
            .MoveAnimDuration = seconds,
            .MoveEase = config.FlyingConsumableAnimEase,
            .ScaleUpAnimDuration = seconds / 2,
            .ScaleDownDelay = seconds,
            .ScaleDownAnimDuration = seconds / 2};
}

GameEntity SpawnFlyingElement(std::string id, FlyingElementInfo info) {
    return Game().Create(FlyingElementInfoRecord{std::move(info)}, FlyingElementId{std::move(id)});
}

GameEntity SpawnFlyingConsumable(const ConsumableData& consumable, FlyingElementInfo info, std::string customId) {
    const GameEntity flight =
        Game().Create(ConsumableDataRecord{&consumable}, FlyingElementInfoRecord{std::move(info)});
    if (!customId.empty()) flight.Add(FlyingElementId{std::move(customId)});
    return flight;
}

void SpawnFlyingBooster(const ConsumableData& booster, Widget button, float delay) {
    FlyingElementInfo info = BoosterFromCenter(booster, delay);
    info.Target = button;
    SpawnFlyingConsumable(booster, std::move(info));
}

void SpawnFlyingBooster(const ConsumableData& booster, const std::string& targetElementId, float delay) {
    FlyingElementInfo info = BoosterFromCenter(booster, delay);
    info.TargetElementId = targetElementId;
    SpawnFlyingConsumable(booster, std::move(info), targetElementId);
}

void SpawnFlyingConsumableFromCenter(const ConsumableData& consumable, float delay) {
    if (consumable.Type == ConsumableType::Energy) return SpawnFlyingEnergy(consumable);
    const bool isHourglass = consumable.Type == ConsumableType::Hourglass;
    const std::string type(NameOf(consumable.Type));
    if (IsPlayingMap()) {
        const Widget button =
            The<Interface>().FindById(isHourglass ? "UI_Target_GameModes" : "UI_Target_Booster_" + type);
        if (button) SpawnFlyingBooster(consumable, button, delay);
    } else if (isHourglass || (IsBoosterType(consumable.Type) && !consumable.ConsumableCollectableSpawnerData)) {
        SpawnFlyingBooster(consumable, "UI_Target_Store_" + type, delay);
    }
}

void SpawnFlyingElementsFromCenter(std::span<const ProductReward> rewards) {
    float delay = 0, step = 0.5f;
    for (const ProductReward& reward : rewards) {
        const auto* kind = RewardAs<ConsumableRewardData>(reward.RewardData.Get());
        if (!kind || !kind->CanGrant()) continue;
        SpawnFlyingConsumableFromCenter(*kind->Consumable(), delay);
        delay += step;
        step = std::max(step - 0.1f, 0.1f);
    }
}
