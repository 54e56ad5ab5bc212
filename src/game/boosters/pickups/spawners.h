// Which pickups appear on maps, in which order and how often. A kind appears only while its feature allows it:
//
//   SetPickupStartCondition(item.Type, [] { return IsPremiumMapBeingUnlocked(); });  // once, in an Initialise
//   game.Create(ConsumableCollectableStartSpawnTimerRequest{});                      // when that has become true
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/data/persistent.h"
#include "ecs/entity.h"
#include "game/boosters/pickups/spawn_records.h"
#include "game/model/products/consumable_data.h"

class Problems;
struct PremiumMapData;

struct TrovaraConsumablesCollectableConfig {
    std::vector<AssetRef<ConsumableData>> ConsumablesCollectableSpawnOrder;
    float ConsumablesCollectableDismissDoubleTapMaxInterval = 0;  // seconds
};

// The rules of one kind of pickup. Durations are seconds of play.
struct ConsumableCollectableSpawnerData {
    virtual ~ConsumableCollectableSpawnerData() = default;

    virtual const ::ConsumableData* ConsumableData() const = 0;
    virtual std::string CollectableTemplate() const = 0;  // empty if it is missing

    virtual int SpawnTimerDuration() const;
    virtual int SpawnTimerOnQueueDuration() const = 0;
    virtual int SpawnTimerDurationIfUniqueOnQueue() const = 0;  // while no other kind may start
    virtual int RetrySpawnDuration() const = 0;

    virtual bool CanStartConsumableSpawningTimer() const = 0;
    virtual bool CanUpdateConsumableSpawningTimer() const;
    virtual bool RequiresRetrySpawnLater() const;
    virtual bool IsAnnounced() const { return true; }  // if not, neither the HUD nor a booster points to it
    virtual void SpawnCollectable() const;

    static bool IsPlayingPremiumMapSeasonalEventOrAdventure();

protected:
    // Whether the condition that the kind's feature has set holds, on a map that takes pickups.
    bool IsAllowedByFeature() const;
};

struct ConsumableCollectablePremiumMapSpawnerData : ConsumableCollectableSpawnerData {
    AssetRef<::PremiumMapData> PremiumMapData;

    const ::ConsumableData* ConsumableData() const override;
    std::string CollectableTemplate() const override;
    int SpawnTimerOnQueueDuration() const override;
    int SpawnTimerDurationIfUniqueOnQueue() const override;
    int RetrySpawnDuration() const override;
    bool CanStartConsumableSpawningTimer() const override { return IsAllowedByFeature(); }
    bool CanUpdateConsumableSpawningTimer() const override;
};

struct ConsumableCollectableDismissConditionsData {
    virtual ~ConsumableCollectableDismissConditionsData() = default;

    AssetRef<::ConsumableData> ConsumableData;
    BoolRcValueReference IsDismissModeSupported = false;
    IntRcValueReference InitialTimerDurationOnDismissMode = 0;  // seconds

    bool IsDismissTimerModeActive() const;
    bool ShouldUsePreviousSessionTimer() const;
    int TimerDurationOnDismissMode() const;
    virtual bool AreConditionsToOverrideTimerOnDismissModeFulfilled() const { return IsDismissModeSupported; }
};

struct PremiumItemConsumableCollectableDismissConditionsData : ConsumableCollectableDismissConditionsData {
    bool AreConditionsToOverrideTimerOnDismissModeFulfilled() const override;
};

namespace saved {

// {0} is replaced by the name of the consumable's type.
inline const Persistent<int> DismissTimerModeActive{"Game.Trovara.ConsumableCollectable.{0}.DismissTimerModeActive"};
inline const Persistent<int> DismissTimerSessionValue{
    "Game.Trovara.ConsumableCollectable.{0}.DismissTimerSessionValue"};

}  // namespace saved

// Replaces the kind's condition. Without one, a premium item or a ticket never appears.
void SetPickupStartCondition(ConsumableType type, std::function<bool()> holds);

const std::vector<AssetRef<ConsumableData>>& SpawnOrder();
bool IsConsumableSpawnable(const ConsumableData& consumable);
bool CanStartConsumableSpawningTimer(const ConsumableData& consumable);
bool IsConsumableCollectableUniqueOnQueue(const ConsumableData& consumable);
bool HasQueueAnySpawnableConsumableCollectable();
bool HasAnyUiTrackedCollectableConsumable();
bool AreBoostersDrawnTo(const ConsumableData& consumable);  // whether hints prefer its pickups

bool IsDismissModeSupported(const ConsumableData& consumable);
GameEntity GetEntityWithConsumableCollectableDismissTimerModeActive(const ConsumableData* consumable);  // or null

// For the content check; `file` is that of the configuration.
void CheckSpawnOrder(const std::string& file, Problems& problems);

template <class F>
void Fields(F& f, TrovaraConsumablesCollectableConfig& c) {
    f("ConsumablesCollectableSpawnOrder", c.ConsumablesCollectableSpawnOrder);
    f("ConsumablesCollectableDismissDoubleTapMaxInterval", c.ConsumablesCollectableDismissDoubleTapMaxInterval);
}
template <class F>
void Fields(F& f, ConsumableCollectablePremiumMapSpawnerData& s) {
    f("PremiumMapData", s.PremiumMapData);
}
template <class F>
void Fields(F& f, ConsumableCollectableDismissConditionsData& d) {
    f("ConsumableData", d.ConsumableData);
    f("IsDismissModeSupported", d.IsDismissModeSupported);
    f("InitialTimerDurationOnDismissMode", d.InitialTimerDurationOnDismissMode);
}
