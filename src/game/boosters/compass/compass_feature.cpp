/*
 * Runs the compass from its use to its end, unlocks it and drives its tutorial. A use flags an
 * item as CompassTarget and starts the booster; ActiveBooster then sets up the countdown, and the
 * loss of a target leads to the choice of the next one. When the countdown reaches zero the
 * booster ends, which clears the targets and finishes the tutorial. The systems share no fields:
 * they work together through records and flags on the game context and on the items.
 */
#include "game/boosters/compass/compass_feature.h"

#include "app/config/config.h"
#include "app/data/saved_record.h"
#include "base/core/clock.h"
#include "engine/tween/tween.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/boosters/activation/booster_unlocks.h"
#include "game/boosters/activation/running_booster.h"
#include "game/boosters/compass/compass_service.h"
#include "game/economy/inventory/inventory.h"
#include "game/map/area_records.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/sessions/game_sessions.h"
#include "game/model/config/compass_config.h"
#include "game/model/modes/camera_settings_data.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/views/create_view.h"

namespace {

constexpr ConsumableType Compass = ConsumableType::Compass;

void FinishTutorial() {
    // Without this test the end of an ordinary compass would mark the tutorial as completed.
    if (!Game().Has<CompassTutorialActive>()) return;
    Game().Set<CompassTutorialActive>(false);
    Game().Set<CompassTutorialComplete>(true);
}

// --- use

void Use(GameEntity used) {
    // The target is sought before the booster starts, so that a use with nothing to point at never
    // becomes active.
    const GameEntity target = FindCompassTarget();
    if (!target) {
        // The use has already cost one compass, which is given back.
        AddConsumable(Compass, 1, "no_target_refund");
        return FinishTutorial();  // it would wait for a compass that never runs
    }
    // The booster starts before the item is flagged, because the compass view ignores targets
    // while no compass is active.
    StartBooster(*used.Get<BoosterUsed>().Booster);
    ChooseCompassTarget(target);
}

struct CompassSystem : Reactive {
    CompassSystem() : Reactive(Added<BoosterUsed>(), IsUseOf<Compass>, Use) {}
    void Initialise() { CreateView("Compass"); }
};

// Selecting half of a pair changes what is worth pointing at.
struct DropCompassTargetOnPairSelectionSystem : Reactive {
    DropCompassTargetOnPairSelectionSystem()
        : Reactive(Added<PairModeSelectedGroup>(), [](GameEntity) {
              // Removing the flags wakes NextCompassTargetSystem, whose search returns the partner
              // of the selected half unless a high-priority hint target comes first.
              if (IsBoosterActive(Compass)) ClearCompassTargets();
          }) {}
};

// A compass that has run out of items finds new ones when an area opens. One that is resumed has none yet.
struct NextCompassTargetSystem : Reactive {
    NextCompassTargetSystem()
        : Reactive(Removed<CompassTarget>() | Added<AreaDiscovered>() | Added<ActiveBooster>(), Always,
                   [](std::span<const GameEntity>) {
                       // The items are asked, not the events. A fresh use has already flagged its
                       // target when ActiveBooster arrives here, and must not get a second one.
                       const bool hasTarget = !Game().Group(All<CompassTarget>().None<Destroyed>()).IsEmpty();
                       // The search may return null. ChooseCompassTarget then only reports it, and
                       // the compass runs on without a target.
                       if (IsBoosterActive(Compass) && !hasTarget) ChooseCompassTarget(FindCompassTarget());
                   }) {}
};

struct InitCompassCountdownSystem : Reactive {
    InitCompassCountdownSystem()
        : Reactive(Added<ActiveBooster>(), [](GameEntity) {
              // ActiveBooster is shared by all boosters, so another one must not start this
              // countdown.
              if (!IsBoosterActive(Compass)) return;
              Game().Replace(CompassCountdown{SecondsToRun(Config<CompassConfig>().CompassDuration)});
          }) {}
};

// The compass never runs out behind a popup or an ad.
struct UpdateCompassCountdownSystem {
    static constexpr auto While = All<CompassCountdown>();

    void Execute(GameContext& game, const Clock& clock) {
        if (!IsBoosterActive(Compass) || IsSessionInterrupted(false)) return;
        float& seconds = game.Get<CompassCountdown>().Value;
        // Clamped at zero, while `before` keeps the old value for the comparison below.
        const float before = std::exchange(seconds, std::max(seconds - clock.Delta(), 0.0f));
        const bool isOver = seconds <= 0;
        // Reports a change only when the whole second changes: 12.3 to 12.1 is silent, 12.1 to
        // 11.9 is not. This also limits how often SaveRunningBoosterSystem writes, as it reacts to
        // the countdown.
        if (isOver || std::trunc(seconds) != std::trunc(before)) game.Touch<CompassCountdown>();
        if (isOver) EndActiveBooster();
    }
};

// The end of the compass completes a running tutorial even if the player found nothing with it.
struct CleanupCompassSystem : OnBoosterEnd {
    CleanupCompassSystem()
        : OnBoosterEnd(Compass, [] {
              FinishTutorial();
              ClearCompassTargets();
          }) {}
};

// --- unlocking

void UnlockByFinds(std::span<const GameEntity>) {
    const GameModeData* mode = GetCurrentMode();
    // Once the flag is set, later finds stop here, so the free compass below is not given again.
    if (!mode || Game().Has<CompassUnlocked>()) return;
    if (mode->Type != GameMode::Classic && mode->Type != GameMode::Adventure) return;
    // Reaching the count is enough: with a threshold of 10, a total of 9 returns and a total of 10
    // unlocks.
    if (static_cast<float>(TotalFinds()) < Config<CompassConfig>().CompassUnlockCollectCount) return;
    Game().Set<CompassUnlocked>(true);
    // Whoever has completed the tutorial gets the unlock alone, without the free compass and the
    // popup.
    if (Game().Has<CompassTutorialComplete>()) return;
    AddConsumable(Compass, 1, "initial_free");
    ShowUnlockPopup(Compass, 1, [] { return !Game().Has<CompassTutorialComplete>(); });
}

struct UnlockCompassSystem : Reactive {
    UnlockCompassSystem() : Reactive(Added<Collected>(), IsNewFind, UnlockByFinds) {}
};

// A challenge skips the tutorial for good.
struct UpdateCompassVisibilitySystem : Reactive {
    UpdateCompassVisibilitySystem()
        : Reactive(Added<MapDataRecord>(), [](GameEntity) {
              if (IsChallenge(GetCurrentMode()->Type)) Game().Set<CompassTutorialComplete>(true);
              // Comes after the challenge line, so that a challenge unlocks the compass in the
              // same pass.
              if (Game().Has<CompassTutorialComplete>()) Game().Set<CompassUnlocked>(true);
          }) {}
};

// --- tutorial

void StartTutorial(GameEntity) {
    // A tutorial that is already completed is switched off again before it moves the camera or
    // opens its view.
    if (Game().Has<CompassTutorialComplete>()) return Game().Set<CompassTutorialActive>(false);
    constexpr float ZoomSeconds = 1.5f;
    constexpr double ViewDelay = 0.5;
    Game().Replace(CameraZoomTarget{CurrentCameraSettings().InitialZoom, ZoomSeconds});
    const auto open = [] { CreateView("CompassTutorial View"); };
    // Tied to the map's life, so leaving the map within the half second opens no view.
    The<Tweens>().After(MapLife(), ViewDelay, open).On(Time::Real);
}

struct InitCompassTutorialSystem : Reactive {
    InitCompassTutorialSystem() : Reactive(Added<CompassTutorialActive>(), StartTutorial) {}
};

struct CompleteCompassTutorialSystem : Reactive {
    CompleteCompassTutorialSystem()
        : Reactive(Added<Collected>(), IsNewFind, [](GameEntity item) {
              // Only finding the item that the compass points at counts. The active flag stays set
              // here and is cleared when the compass ends or the map is left or completed.
              if (Game().Has<CompassTutorialActive>() && item.Has<CompassTarget>()) {
                  Game().Set<CompassTutorialComplete>(true);
              }
          }) {}
};

// A tutorial that ends with its map before the compass was used comes again with the first tap on its button.
struct CancelCompassTutorialSystem : Reactive {
    CancelCompassTutorialSystem()
        : Reactive(MapExited() | Added<MapComplete>(), Always,
                   [](GameEntity) { Game().Set<CompassTutorialActive>(false); }) {}
};

}  // namespace

CompassFeature::CompassFeature() : Feature("CompassFeature") {
    Add<CompassSystem>();
    Add<DropCompassTargetOnPairSelectionSystem>();
    Add<NextCompassTargetSystem>();
    Add<InitCompassCountdownSystem>();
    Add<UpdateCompassCountdownSystem>();
    Add<CompleteCompassTutorialSystem>();
    Add<CleanupCompassSystem>();
    Add<CancelCompassTutorialSystem>();
    Add<UserDataSystem<CompassUnlocked>>();
    Add<UserDataSystem<CompassTutorialComplete>>();
    Add<UnlockCompassSystem>();
    // This way of unlocking gives no free compass and shows no popup, unlike UnlockByFinds.
    Add<UnlockHeldBoosterSystem>(Compass, [] { Game().Set<CompassUnlocked>(true); });
    Add<InitCompassTutorialSystem>();
    Add<UpdateCompassVisibilitySystem>();
}
