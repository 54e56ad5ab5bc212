/*
 * Throws darts at the nearest items and collects them one after another. A use chooses the
 * targets, starts the booster and launches a timed sequence that moves the camera, marks each item
 * and then clicks it. The throw lives in the `flying` scope, which the feature shares between the
 * system that throws and the one that cleans up. The end of the booster, be it the sequence's last
 * step or a timeout, ends that scope. The remaining systems restore the unlock flag and offer the
 * tutorial.
 */
#include "game/boosters/darts/darts_feature.h"

#include "app/config/config.h"
#include "app/data/saved_record.h"
#include "base/core/log.h"
#include "engine/scene/camera.h"
#include "engine/tween/tween.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/boosters/activation/booster_unlocks.h"
#include "game/boosters/darts/darts_target_circle_view.h"
#include "game/economy/inventory/inventory.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/level_timer_records.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_service.h"
#include "game/map/nearest_items.h"
#include "game/model/config/darts_config.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/views/create_view.h"

namespace {

const Logger logger{"Darts"};

constexpr ConsumableType Darts = ConsumableType::Darts;
constexpr double FlightSecondsPerUnit = 0.0166, SecondsAfterLastHit = 0.1;

std::vector<GameEntity> ChooseTargets() {
    const GameModeData* mode = GetCurrentMode();
    // An empty list counts as having no target, so the use is refunded.
    if (!mode) return {};
    const Vec3 camera = MapCamera().Owner().WorldPosition();
    NearestSearch search{.Most = Config<DartsConfig>().DartsTargetsCount};
    if (!mode->HasPairGameplay) return GetNearestCollectables(camera, search, BoosterTargetsMatcher);
    search.Filter = [](GameEntity thing) { return thing.Has<ItemId>(); };  // a pickup has no partner
    // In pair modes whole pairs are sought, because a single half would find nothing.
    return GetNearestPairs(camera, search, BoosterTargetsMatcher);
}

// Holds the camera and the player's taps while the darts fly, and takes the marks off the items that it did not find.
class Throw {
public:
    explicit Throw(std::vector<GameEntity> items) : Targets(std::move(items)) {
        if (!IsTutorialRunning(Darts)) return;
        for (const GameEntity item : Targets) item.Set<CompassTarget>(true);
    }
    ~Throw() {
        if (shield) shield.Set<Destroyed>(true);
        for (const GameEntity item : Targets) {
            // An item can be gone by the time the throw ends.
            if (!item) continue;
            item.Set<CompassTarget>(false);
            item.Set<DartTarget>(false);
        }
    }
    Throw(const Throw&) = delete;
    Throw& operator=(const Throw&) = delete;

    const std::vector<GameEntity> Targets;

private:
    const CameraLock lock;
    // The popup serves as the shield that catches the taps; the destructor destroys it.
    const GameEntity shield = CreateGamePopup("EmptyPopup", Pooled{}, GameUiIgnoreModal{});
};

Task<> ThrowDarts(Scope& flying, std::vector<GameEntity> targets) {
    // Lives in the coroutine and therefore holds camera and taps until the last step has run.
    const Throw darts(std::move(targets));
    // Not in real time: after a pause all hits would fall into one frame, in which only one pair can be found.
    const Tween steps = The<Tweens>().Sequence(flying);
    Vec3 from = MapCamera().Owner().WorldPosition();
    double start = 0, lastHit = 0;
    for (const GameEntity item : darts.Targets) {
        const auto at = [&](double seconds, auto step) {
            // The item and the step are captured by value because they run long after this loop
            // has ended. The item is checked at that moment, so one that was collected or
            // destroyed meanwhile is skipped.
            steps.CallAt(seconds, [item, step] {
                if (item && !item.Has<Destroyed>() && !item.Has<Collected>()) step();
            });
        };
        const Vec3 to = item.Get<Position3>().Value;
        // The flight time grows with the distance: 60 units take 60 * 0.0166, or about 1 second.
        const double arrival = start + Distance(from, to) * FlightSecondsPerUnit;
        lastHit = arrival + SecondsUntilDartCollects();
        // The camera sets off together with the dart and heads for the same item.
        at(start, [to] { Game().Holder<CameraRecord>().Replace(CameraTargetPosition{to}); });
        at(arrival, [item] { item.Set<DartTarget>(true); });
        at(lastHit, [item] { item.Set<CollectableClicked>(true); });
        // Counted from the arrival and not from the hit, so the next dart may leave before this
        // item is collected.
        start = arrival + Config<DartsConfig>().DartsNextTargetDelay;
        // The next distance is measured from this item, as the camera will be there.
        from = to;
    }
    // Waits for whichever is later. With an arrival at 2, a delay of 0.5 and 0.8 until the dart
    // collects, that is max(2.5, 2.8) + 0.1, or 2.9 seconds.
    co_await steps.CallAt(std::max(start, lastHit) + SecondsAfterLastHit, EndActiveBooster);
}

class DartsSystem : public Reactive {
public:
    explicit DartsSystem(Scope& flying)
        : Reactive(Added<BoosterUsed>(), IsUseOf<Darts>,
                   [&flying](std::span<const GameEntity> uses) { Use(flying, uses.front()); }) {}

private:
    static void Use(Scope& flying, GameEntity used) {
        // Chosen before the booster starts, so that a use without targets is refunded and leaves
        // the tutorial uncompleted.
        std::vector<GameEntity> targets = ChooseTargets();
        if (targets.empty()) {
            logger.Info("No item left to throw darts at.");
            AddConsumable(Darts, 1, "no_target_refund");
            if (IsTutorialRunning(Darts)) Game().Remove<ActiveTutorial>();  // it would wait for the throw's end
            return;
        }
        StartBooster(*used.Get<BoosterUsed>().Booster);
        RefundOrCompleteTutorial(Darts);
        // The end of the previous throw closed the scope, so it is opened again before use. Under
        // the map's life, leaving the map also ends the throw.
        flying.Reopen(MapLife());
        ThrowDarts(flying, std::move(targets)).Forget();
    }
};

// Older saves have the completed tutorial without the flag.
struct UnlockLearntDartsSystem {
    void Initialise(UserData& data) {
        data.WhenLoaded(life, [] {
            if (HasCompletedTutorial(Darts)) Game().Set<DartsUnlocked>(true);
        });
    }

    Scope life{"learnt darts"};
};

struct DartsOnEnterMapSystem : Reactive {
    DartsOnEnterMapSystem()
        : Reactive(Added<MapPopulated>(), [](GameEntity) {
              const GameModeData* mode = GetCurrentMode();
              // A mode with a timer makes no offer on entering the map.
              if (mode && !mode->HasTimer) OfferTutorial(Darts);
          }) {}
};

struct DisableDartsOnTimeoutSystem : Reactive {
    DisableDartsOnTimeoutSystem()
        : Reactive(Added<Timeout>(), [](GameEntity) {
              // Ending the booster also stops the darts still to come, through CleanupDartsSystem.
              if (IsBoosterActive(Darts)) EndActiveBooster();
          }) {}
};

struct CleanupDartsSystem : OnBoosterEnd {
    explicit CleanupDartsSystem(Scope& flying) : OnBoosterEnd(Darts, [&flying] { flying.End(); }) {}
};

}  // namespace

DartsFeature::DartsFeature() : Feature("DartsFeature") {
    // Takes the same scope as CleanupDartsSystem below; with two different ones, the end of the
    // booster would not stop the throw.
    Add<DartsSystem>(flying);
    Add<UnlockHeldBoosterSystem>(Darts, [] { Game().Set<DartsUnlocked>(true); });
    Add<DartsOnEnterMapSystem>();
    Add<DisableDartsOnTimeoutSystem>();
    Add<CleanupDartsSystem>(flying);
    Add<UserDataSystem<DartsUnlocked>>();
    Add<UnlockLearntDartsSystem>();  // after the system that restores the flag
}
