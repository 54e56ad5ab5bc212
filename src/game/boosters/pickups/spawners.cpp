/*
 * Holds the rules that the pickup systems consult: which kind may start, how long its timer runs,
 * when it may count, and how a pickup gets onto the map. The spawner base class combines these
 * rules with virtual answers, which the premium spawner reads from its PremiumMapData. The free
 * functions look at the spawn order as a whole. Both sides meet in the duration, which depends on
 * whether other kinds can start and on whether this one was dismissed.
 */
#include "game/boosters/pickups/spawners.h"

#include <algorithm>

#include "app/assets/asset_files.h"
#include "app/config/config.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/records/fields.h"
#include "base/text/true_or_false.h"
#include "game/boosters/spots/spots.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/pickup_records.h"
#include "game/map/sessions/interruption_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/premium_map_data.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"Pickups"};

// Asked when a timer starts, so a kind that becomes available later does not change the seconds of
// a running timer.
int ConsumableCollectableSpawnerData::SpawnTimerDuration() const {
    const bool isAlone = ConsumableData() && IsConsumableCollectableUniqueOnQueue(*ConsumableData());
    return isAlone ? SpawnTimerDurationIfUniqueOnQueue() : SpawnTimerOnQueueDuration();
}

// The count pauses during an active booster and while a pickup that the interface tracks is
// present. Having no current mode does not stop it.
bool ConsumableCollectableSpawnerData::CanUpdateConsumableSpawningTimer() const {
    if (Game().Has<ActiveBooster>() || HasAnyUiTrackedCollectableConsumable()) return false;
    const GameModeData* mode = GetCurrentMode();
    return !IsPlayingPremiumMapSeasonalEventOrAdventure() && !(mode && mode->DisableConsumableCollectedSpawn);
}

bool ConsumableCollectableSpawnerData::RequiresRetrySpawnLater() const { return FreeSpotsCount(true) == 0; }

void ConsumableCollectableSpawnerData::SpawnCollectable() const {
    // The timer outlasts maps, so a request can arrive when no map is ready to take a pickup; it
    // then places nothing.
    if (!IsPlayingMap() || !Game().Has<MapPopulated>()) return;
    if (IsPlayingPremiumMapSeasonalEventOrAdventure()) return;
    const std::string look = CollectableTemplate();
    const ::ConsumableData* consumable = ConsumableData();
    if (look.empty() || !consumable) {
        return logger.Error("Cannot Spawn consumable: CollectableTemplate == null? {}; ConsumableData == null? {}",
                            TrueOrFalse(look.empty()), TrueOrFalse(!consumable));
    }
    // Asked once, so the placement options and the mark set on the pickup below rest on the same
    // answer.
    const bool isAnnounced = IsAnnounced();
    const GameEntity pickup = TrySpawnCollectableOnGenericOrReusableSpawner(
        look, {.IsHighPriority = isAnnounced && AreBoostersDrawnTo(*consumable), .IsIgnored = !isAnnounced});
    // A null entity means that no pickup was placed, so there is nothing to describe and no new
    // timer to ask for.
    if (!pickup) return;
    pickup.Add(CollectableConsumable{consumable, 1});
    if (isAnnounced) return;
    pickup.Set<CollectableConsumableIgnoredInUi>(true);
    Game().Create(ConsumableCollectableStartSpawnTimerRequest{});  // the next kind does not wait until it is found
}

bool ConsumableCollectableSpawnerData::IsPlayingPremiumMapSeasonalEventOrAdventure() {
    const MapData* map = CurrentMap();
    return map && (IsTimeLimitedEvent(ModeOf(*map).Type) || IsPremium(*map->WorldData));
}

// A kind without a registered PickupStartCondition is not allowed. The condition is evaluated anew
// on each call, so its answer may change while a timer runs.
bool ConsumableCollectableSpawnerData::IsAllowedByFeature() const {
    if (!ConsumableData() || IsPlayingPremiumMapSeasonalEventOrAdventure()) return false;
    const GameEntity condition = Game().FindBy<PickupStartCondition>(ConsumableData()->Type);
    return condition && condition.Get<PickupStartCondition>().Holds();
}

// Null without PremiumMapData, which keeps the kind from being allowed and makes SpawnCollectable
// stop with an error in the log.
const ConsumableData* ConsumableCollectablePremiumMapSpawnerData::ConsumableData() const {
    return PremiumMapData ? PremiumMapData->PremiumItemCurrencyData.Get() : nullptr;
}

std::string ConsumableCollectablePremiumMapSpawnerData::CollectableTemplate() const {
    return PremiumMapData ? PremiumMapData->PremiumItemCollectableTemplate.Key : std::string();
}

int ConsumableCollectablePremiumMapSpawnerData::SpawnTimerOnQueueDuration() const {
    return PremiumMapData ? *PremiumMapData->PremiumItemsSpawnTimerDuration : 90;
}

// The dismissal's duration comes first, then the configured one; without PremiumMapData it is 120
// seconds. SpawnTimerDuration takes this path when no other kind can start, the same state that
// lets a premium item enter the dismissal mode.
int ConsumableCollectablePremiumMapSpawnerData::SpawnTimerDurationIfUniqueOnQueue() const {
    if (!PremiumMapData) return 120;
    const ::ConsumableData* item = ConsumableData();
    if (item && IsDismissModeSupported(*item) && item->DismissConditionsData->IsDismissTimerModeActive()) {
        return item->DismissConditionsData->TimerDurationOnDismissMode();
    }
    return PremiumMapData->PremiumItemsSpawnTimerDurationIfUniqueOnQueue;
}

int ConsumableCollectablePremiumMapSpawnerData::RetrySpawnDuration() const {
    return PremiumMapData ? *PremiumMapData->PremiumItemsSpawnRetryCountdown : 15;
}

// Adds the start condition to the common rules, so the count also pauses when that condition no
// longer holds.
bool ConsumableCollectablePremiumMapSpawnerData::CanUpdateConsumableSpawningTimer() const {
    return ConsumableCollectableSpawnerData::CanUpdateConsumableSpawningTimer() && IsAllowedByFeature();
}

bool ConsumableCollectableDismissConditionsData::IsDismissTimerModeActive() const {
    return bool(GetEntityWithConsumableCollectableDismissTimerModeActive(ConsumableData.Get()));
}

bool ConsumableCollectableDismissConditionsData::ShouldUsePreviousSessionTimer() const {
    return saved::DismissTimerSessionValue[NameOf(ConsumableData->Type)].Get() > 1;
}

// A saved 37 resumes at 37 seconds. A saved 0 or 1 counts as run out and gives the initial
// duration.
int ConsumableCollectableDismissConditionsData::TimerDurationOnDismissMode() const {
    if (!ShouldUsePreviousSessionTimer()) return InitialTimerDurationOnDismissMode;
    return saved::DismissTimerSessionValue[NameOf(ConsumableData->Type)].Get();
}

// If another kind can start as well, the dismissal brings no special timer and the cycle simply
// moves on.
bool PremiumItemConsumableCollectableDismissConditionsData::AreConditionsToOverrideTimerOnDismissModeFulfilled() const {
    return IsDismissModeSupported && IsConsumableCollectableUniqueOnQueue(*ConsumableData);
}

// Reuses the entity that already holds the type's condition, so there is one per type and FindBy
// has a single answer.
void SetPickupStartCondition(ConsumableType type, std::function<bool()> holds) {
    GameContext& game = Game();
    const GameEntity before = game.FindBy<PickupStartCondition>(type);
    (before ? before : game.Create()).Replace(PickupStartCondition{type, std::move(holds)});
}

const std::vector<AssetRef<ConsumableData>>& SpawnOrder() {
    return Config<TrovaraConsumablesCollectableConfig>().ConsumablesCollectableSpawnOrder;
}

bool IsConsumableSpawnable(const ConsumableData& consumable) {
    return consumable.ConsumableCollectableSpawnerData.Get();
}

bool CanStartConsumableSpawningTimer(const ConsumableData& consumable) {
    return IsConsumableSpawnable(consumable) &&
           consumable.ConsumableCollectableSpawnerData->CanStartConsumableSpawningTimer();
}

bool IsConsumableCollectableUniqueOnQueue(const ConsumableData& consumable) {
    const auto canStart = [](const auto& kind) { return CanStartConsumableSpawningTimer(*kind); };
    // The count has to come first: once it is 1, find_if is sure to find an element and its result
    // can be dereferenced.
    return std::ranges::count_if(SpawnOrder(), canStart) == 1 &&
           std::ranges::find_if(SpawnOrder(), canStart)->Get() == &consumable;
}

// The start system relies on this before its search loop, which would not end if no kind could
// start. An empty order logs an error and gives false.
bool HasQueueAnySpawnableConsumableCollectable() {
    if (SpawnOrder().empty()) logger.Error("No element on ConsumablesCollectableSpawnOrder");
    return std::ranges::any_of(SpawnOrder(), [](const auto& kind) { return CanStartConsumableSpawningTimer(*kind); });
}

bool HasAnyUiTrackedCollectableConsumable() { return !Game().Group(CollectableConsumablesUiTrackedMatcher).IsEmpty(); }

// Types other than premium items always qualify. For premium items the config decides, and a
// missing config means no.
bool AreBoostersDrawnTo(const ConsumableData& consumable) {
    const auto* premium = Maybe<const TrovaraPremiumMapsConfig>();
    return !IsPremiumItemType(consumable.Type) || (premium && premium->IsBoostersPrioritiseCollectables);
}

// Callers use this as the test before they dereference DismissConditionsData, so it covers the
// missing reference as well as the switch.
bool IsDismissModeSupported(const ConsumableData& consumable) {
    return consumable.DismissConditionsData && *consumable.DismissConditionsData->IsDismissModeSupported;
}

// Compares kinds by address and returns an empty entity, which tests as false, when the kind has
// no active mode.
GameEntity GetEntityWithConsumableCollectableDismissTimerModeActive(const ConsumableData* consumable) {
    for (const GameEntity mode : Game().Group(All<ConsumableCollectableDismissTimerModeActive>())) {
        if (mode.Get<ConsumableCollectableDismissTimerModeActive>().ConsumableData == consumable) return mode;
    }
    return {};
}

// Checks that each spawner leads back to the kind that names it. SpawnCollectable places what the
// spawner's ConsumableData returns, so if kind A had a spawner for B, B would appear on A's turn.
void CheckSpawnOrder(const std::string& file, Problems& problems) {
    for (const AssetRef<ConsumableData>& kind : SpawnOrder()) {
        if (!kind.Get()) continue;  // reported as a missing reference
        const ConsumableCollectableSpawnerData* spawner = kind->ConsumableCollectableSpawnerData.Get();
        if (spawner && spawner->ConsumableData() == kind.Get()) continue;
        // The file is read just to find the line of the key. If it cannot be read, the problem is
        // still reported, with an empty text to search.
        problems.Add(file, LineOf(ReadFile(file).value_or(""), {kind.Key}), "'{}' is in the spawn order, but {}",
                     kind.Key, spawner ? "its spawner data places something else" : "has no spawner data");
    }
}
