/*
 * Runs the cycle of pickups through short-lived request entities. A start request picks the next
 * kind and sets the one SpawnTimer, the countdown replaces that record each second of play in
 * which it may count, and at zero it creates a spawn request. Collecting or dismissing a pickup
 * leads back to a start request. The same timer record drives the dismissal mode and the saving of
 * its remaining seconds. Requests are flagged for destruction near the end of the feature, after
 * the systems that read them.
 */
#include "game/boosters/pickups/pickups_feature.h"

#include <algorithm>

#include "app/tracking/tracking.h"
#include "base/records/fields.h"
#include "base/text/true_or_false.h"
#include "game/boosters/pickups/spawners.h"
#include "game/boosters/spots/spots.h"
#include "game/economy/inventory/inventory.h"
#include "game/map/finds.h"
#include "game/map/map_records.h"
#include "game/map/pickup_records.h"
#include "game/map/tracking/level_tracking_info.h"

namespace {

using SpawnTimer = ConsumableCollectableSpawnTimer;
using SpawnRequest = ConsumableCollectableSpawnRequest;
using StartTimerRequest = ConsumableCollectableStartSpawnTimerRequest;
using DismissRequest = ConsumableCollectableDismissRequest;
using DismissModeActive = ConsumableCollectableDismissTimerModeActive;
using DismissModeRemoved = ConsumableCollectableDismissTimerModeRemoved;

const Logger logger{"Pickups"};

// Does nothing without a kind. The screen's name is the lower-case name of the type followed by
// the suffix.
void TrackPickupScreen(const ConsumableData* kind, std::string_view suffix) {
    if (kind) The<Tracking>().TrackScreen("Trovara", LowerCase(NameOf(kind->Type)).append(suffix));
}

// --- spawning

struct OnConsumablesCollectableCollectedSystem : Reactive {
    OnConsumablesCollectableCollectedSystem() : Reactive(Added<Collected>(), IsPickupFind, Collect) {}

    static void Collect(GameEntity pickup) {
        const ConsumableData* kind = pickup.Get<CollectableConsumable>().Data;
        AddConsumable(kind->Type, 1, GetTrovaraMapDetails());
        // The inventory gets the item in any case, but a kind outside the spawn order does not
        // move the cycle on.
        if (std::ranges::count(SpawnOrder(), kind, &AssetRef<ConsumableData>::Get) > 0) {
            Game().Create(StartTimerRequest{});
        }
    }
};

// A request that was made behind this system is handled in the next frame, when its entity is gone already.
struct StartConsumablesCollectableSpawnTimerSystem : Reactive {
    StartConsumablesCollectableSpawnTimerSystem()
        : Reactive(Added<StartTimerRequest>() | Added<MapDataRecord>(), Always, Start) {}

    // Takes the whole batch, so several requests in one frame, or a request together with a new
    // map, advance the cycle by one step.
    static void Start(std::span<const GameEntity>) {
        GameContext& game = Game();
        const SpawnTimer* running = game.Find<SpawnTimer>();
        // The arrival of a map therefore does not restart a count that is still under way.
        if (running && running->Timer > 0 && running->Data->CanStartConsumableSpawningTimer()) return;
        if (!HasQueueAnySpawnableConsumableCollectable()) {
            // With no record left the countdown rests, and the next successful start begins at
            // index 0 again.
            if (running) game.Remove<SpawnTimer>();
            return;
        }
        const int count = static_cast<int>(SpawnOrder().size());
        // With three kinds and a timer at index 2, (2 + 1) % 3 gives 0; if kind 0 cannot start,
        // the loop tries 1. It comes to an end because the queue was just found to hold a kind
        // that can start, which may be the same one as before.
        int index = running ? (running->IndexOnOrderedList + 1) % count : 0;
        while (!CanStartConsumableSpawningTimer(*SpawnOrder()[index])) index = (index + 1) % count;
        const ConsumableCollectableSpawnerData& spawner = *SpawnOrder()[index]->ConsumableCollectableSpawnerData;
        game.Replace(SpawnTimer{index, &spawner, static_cast<float>(spawner.SpawnTimerDuration())});
    }
};

struct UpdateConsumablesCollectableSpawnTimerSystem : Reactive {
    UpdateConsumablesCollectableSpawnTimerSystem() : Reactive(Added<SecondsOnGamePlay>(), HasTimer, CountDown) {}

    static bool HasTimer(GameEntity) { return Game().Has<SpawnTimer>(); }
    static void CountDown(GameEntity) {
        GameContext& game = Game();
        SpawnTimer timer = game.Get<SpawnTimer>();
        // Leaving the record untouched pauses the count, and the systems that react to a new timer
        // value stay idle as well.
        if (!timer.Data->CanUpdateConsumableSpawningTimer()) return;
        timer.Timer -= 1;
        // Without a free spot the same kind waits for its retry time. The value is above zero
        // again before it is stored, so a dismissal mode does not end on a failed attempt.
        if (timer.Timer <= 0 && timer.Data->RequiresRetrySpawnLater()) {
            timer.Timer = static_cast<float>(timer.Data->RetrySpawnDuration());
        } else if (timer.Timer <= 0) {
            // The timer stays at zero or below until a start request replaces it. If nothing was
            // placed and counting is still allowed, the next second comes here again.
            game.Create(SpawnRequest{timer.Data});
        }
        // Replacing the record, instead of changing it in place, is what wakes the systems that
        // react to Added<SpawnTimer>.
        game.Replace(timer);
    }
};

struct SpawnConsumablesCollectableSystem : Reactive {
    SpawnConsumablesCollectableSystem() : Reactive(Added<SpawnRequest>(), Spawn) {}

    static void Spawn(GameEntity request) {
        const ConsumableCollectableSpawnerData& spawner = *request.Get<SpawnRequest>().Data;
        spawner.SpawnCollectable();
        TrackPickupScreen(spawner.ConsumableData(), "_spawned");
    }
};

// --- dismissal

struct ActivateConsumableCollectableDismissSystem : Reactive {
    ActivateConsumableCollectableDismissSystem() : Reactive(Added<DismissRequest>(), DismissAll) {}

    static void DismissAll(std::span<const GameEntity> requests) {
        for (const GameEntity request : requests) {
            const ConsumableData* kind = request.Get<DismissRequest>().ConsumableData;
            if (!kind || !IsDismissModeSupported(*kind)) return;  // the later requests of the frame are dropped too
            Dismiss(*kind);
        }
    }
    // Flags the pickups of this kind for destruction, enters the dismissal mode if its conditions
    // hold, and asks for the next timer.
    static void Dismiss(const ConsumableData& kind) {
        GameContext& game = Game();
        for (const GameEntity pickup : game.Group(CollectableConsumablesMatcher)) {
            if (pickup.Get<CollectableConsumable>().Data == &kind) pickup.Set<Destroyed>(true);
        }
        // The mode must exist before the start request is handled, since the spawner looks for it
        // when it chooses the duration. The second test keeps it to one mode entity per kind.
        if (kind.DismissConditionsData->AreConditionsToOverrideTimerOnDismissModeFulfilled() &&
            !GetEntityWithConsumableCollectableDismissTimerModeActive(&kind)) {
            game.Create(DismissModeActive{&kind});
        }
        game.Create(StartTimerRequest{});
        TrackPickupScreen(&kind, "_dismissed");
    }
};

struct StopConsumableCollectableDismissSystem : Reactive {
    StopConsumableCollectableDismissSystem() : Reactive(Added<SpawnTimer>(), StopIfRunOut) {}

    // Runs on each new timer value, but acts when the timer of a dismissed kind has reached zero.
    // The end is announced on an entity of its own, which carries the kind to the system that
    // saves it.
    static void StopIfRunOut(GameEntity holder) {
        const SpawnTimer& timer = holder.Get<SpawnTimer>();
        const ConsumableData* kind = timer.Data->ConsumableData();
        const GameEntity mode = GetEntityWithConsumableCollectableDismissTimerModeActive(kind);
        if (!mode || timer.Timer > 0) return;
        Game().Create(DismissModeRemoved{kind});
        mode.Set<Destroyed>(true);
    }
};

class UserdataConsumableCollectableDismissTimerModeSystem : public Reactive {
public:
    UserdataConsumableCollectableDismissTimerModeSystem()
        : Reactive(Added<DismissModeActive>() | Added<DismissModeRemoved>(), Save) {}
    void Initialise() { The<UserData>().WhenLoaded(life, Load); }

private:
    // Brings back the modes that were saved as 1, skipping a kind whose mode is already there.
    // Each created record also triggers Save, which writes the same 1 again.
    static void Load() {
        for (const AssetRef<ConsumableData>& kind : SpawnOrder()) {
            if (saved::DismissTimerModeActive[NameOf(kind->Type)].Get() != 1) continue;
            if (GetEntityWithConsumableCollectableDismissTimerModeActive(kind.Get())) continue;
            Game().Create(DismissModeActive{kind.Get()});
        }
    }
    static void Save(GameEntity change) {
        // The entity carries one of the two records, so if the active one is absent, the removed
        // one must be there to name the kind.
        const DismissModeActive* active = change.Find<DismissModeActive>();
        const ConsumableData& kind =
            *(active ? active->ConsumableData : change.Get<DismissModeRemoved>().ConsumableData);
        logger.Info("SetUserData: {} mode active {}", kind.Name, TrueOrFalse(active));
        saved::DismissTimerModeActive[NameOf(kind.Type)].Set(active ? 1 : 0);
    }

    Scope life{"dismissed pickups"};
};

// In the frame in which the mode ends its entity still exists, so the last value that is saved is 0.
struct UserdataConsumableCollectableDismissTimerValueSystem : Reactive {
    UserdataConsumableCollectableDismissTimerValueSystem() : Reactive(Added<SpawnTimer>(), Save) {}

    static void Save(GameEntity holder) {
        const SpawnTimer& timer = holder.Get<SpawnTimer>();
        const ConsumableData* kind = timer.Data->ConsumableData();
        if (!GetEntityWithConsumableCollectableDismissTimerModeActive(kind) || !IsDismissModeSupported(*kind)) return;
        // The cast drops fractions: 0.1 seconds are stored as 0, which
        // ShouldUsePreviousSessionTimer treats as no value to resume.
        saved::DismissTimerSessionValue[NameOf(kind->Type)].Set(static_cast<int>(timer.Timer));
    }
};

// --- cleanup

template <class Request>
struct DestroyRequestSystem : Reactive {
    // Reactive systems answer to the arrival of a request, not to its presence, so without this
    // step handled requests would pile up in the context.
    DestroyRequestSystem() : Reactive(Added<Request>(), [](GameEntity request) { request.Set<Destroyed>(true); }) {}
};
struct DestroyConsumableCollectableSpawnRequestSystem : DestroyRequestSystem<SpawnRequest> {};
struct DestroyConsumableCollectableStartTimerRequestSystem : DestroyRequestSystem<StartTimerRequest> {};
struct DestoryDismissRequestSystem : DestroyRequestSystem<DismissRequest> {};
struct DestoryDismissTimerModeRemovedSystem : DestroyRequestSystem<DismissModeRemoved> {};

}  // namespace

// The order matters. Collecting comes before starting, and counting before spawning, so both
// requests are handled in the frame that made them. The dismissal mode is stopped before the two
// saving systems run, and the requests are destroyed after their readers.
ConsumablesCollectableFeature::ConsumablesCollectableFeature() : Feature("ConsumablesCollectableFeature") {
    Add<OnConsumablesCollectableCollectedSystem>();
    Add<StartConsumablesCollectableSpawnTimerSystem>();
    Add<UpdateConsumablesCollectableSpawnTimerSystem>();
    Add<ActivateConsumableCollectableDismissSystem>();
    Add<StopConsumableCollectableDismissSystem>();
    Add<SpawnConsumablesCollectableSystem>();
    Add<UserdataConsumableCollectableDismissTimerModeSystem>();
    Add<UserdataConsumableCollectableDismissTimerValueSystem>();
    Add<DestroyConsumableCollectableSpawnRequestSystem>();
    Add<DestroyConsumableCollectableStartTimerRequestSystem>();
    Add<DestoryDismissRequestSystem>();
    Add<DestoryDismissTimerModeRemovedSystem>();
    Add<ResetUnavailableForRespawnSystem>();
}
