/*
 * Runs the lantern from its use to its end. A use starts the booster, and the new ActiveBooster
 * sets the countdown and the radius and brings the zoom into range. Each device second lowers the
 * countdown, and its changes drive both the shrinking of the light and the search for items inside
 * it. At zero the booster is ended, and the cleanup removes these records and restores the zoom
 * limits, while lit items may still fade. Smaller parts unlock the lantern, offer its tutorial and
 * check its configuration.
 */
#include "game/boosters/lantern/lantern_feature.h"

#include "app/assets/asset_files.h"
#include "app/config/config.h"
#include "app/data/saved_record.h"
#include "base/files/files.h"
#include "base/records/problems.h"
#include "engine/scene/camera.h"
#include "engine/tween/tween.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/boosters/activation/booster_unlocks.h"
#include "game/boosters/activation/running_booster.h"
#include "game/boosters/lantern/lantern_config.h"
#include "game/economy/inventory/inventory.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/device_time/device_time.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_queries.h"
#include "game/map/sessions/game_sessions.h"
#include "ui/views/create_view.h"

namespace {

constexpr ConsumableType Lantern = ConsumableType::Lantern;

// An item's highlight timer gains this much in each second in the light, and loses it in each second outside.
constexpr float HighlightPerSecond = 0.1f;

constexpr auto HighlightedMatcher = All<LanternAffectedCollectable>().None<Destroyed>();

const TrovaraLanternBoosterConfig& Settings() { return Config<TrovaraLanternBoosterConfig>(); }
// The countdown is set in reaction to the active booster, so for a moment the lantern can be
// active without burning. The ignored parameter lets this function serve as the filter of a
// Reactive.
bool IsBurning(GameEntity = {}) { return IsBoosterActive(Lantern) && Game().Has<LanternCountdown>(); }

// --- start and countdown

// The limits are narrowed only after the camera has arrived inside them, or the zoom would jump.
void ZoomIntoRange(Scope& burning) {
    constexpr float Tolerance = 0.01f;
    constexpr double Settling = 0.5;
    const ZoomLimits range{Settings().LanternMinCameraZoom, Settings().LanternMaxCameraZoom};
    // The nearest zoom within the range: with limits of 2 and 4, a zoom of 5 goes to 4, while 3
    // stays as it is and needs no camera movement.
    const float zoom = Limited(CurrentZoom(), range), seconds = Settings().LanternInitialCameraZoomDuration;
    if (std::abs(CurrentZoom() - zoom) <= Tolerance) return NarrowZoomLimits(range);
    Game().Replace(CameraZoomTarget{zoom, seconds});
    // The delay belongs to `burning`, which the cleanup ends before it restores the limits.
    // Without that tie, a lantern that ends early could have its limits narrowed afterwards.
    The<Tweens>().After(burning, seconds + Settling, [range] { NarrowZoomLimits(range); }).On(Time::Real);
}

// Several uses in one frame start one booster, that of the first use.
struct LanternSystem : Reactive {
    LanternSystem()
        : Reactive(Added<BoosterUsed>(), IsUseOf<Lantern>, [](std::span<const GameEntity> uses) {
              RefundOrCompleteTutorial(Lantern);
              StartBooster(*uses.front().Get<BoosterUsed>().Booster);
          }) {}
    void Initialise() { CreateView("Lantern"); }
};

struct LanternSetInitialCameraZoomSystem : Reactive {
    explicit LanternSetInitialCameraZoomSystem(Scope& burning)
        : Reactive(Added<ActiveBooster>(), [&burning](GameEntity) {
              if (!IsBoosterActive(Lantern)) return;
              // All lanterns share this scope, and the cleanup of the previous one has ended it,
              // so it must be open again before a delay is tied to it.
              burning.Reopen();
              ZoomIntoRange(burning);
          }) {}
};

struct LanternActivateSystem : Reactive {
    LanternActivateSystem()
        : Reactive(Added<ActiveBooster>(), [](GameEntity) {
              if (!IsBoosterActive(Lantern)) return;
              const float largest = Settings().LanternMaxNormalizedRadius;
              Game().Replace(LanternCountdown{SecondsToRun(Settings().LanternDuration)});
              // The present and the future size are equal, so the light holds still until the
              // diminish delay is over.
              Game().Replace(LanternNormalizedRadius{largest, largest, 1});
          }) {}
};

// It counts device seconds, so the lantern burns on under popups.
struct UpdateLanternCountdownSystem : Reactive {
    UpdateLanternCountdownSystem()
        : Reactive(Added<DeviceTimeSeconds>(), IsBurning, [](GameEntity) {
              // A countdown of 3 goes to 2, 1 and 0, and the third tick ends the booster.
              const float left = std::max(Game().Get<LanternCountdown>().Value - 1, 0.0f);
              Game().Replace(LanternCountdown{left});
              if (left <= 0) EndActiveBooster();
          }) {}
};

struct LanternUpdateEffectRadiusSystem : Reactive {
    LanternUpdateEffectRadiusSystem()
        : Reactive(Added<LanternCountdown>(), IsBurning, [](GameEntity) {
              const float left = Game().Get<LanternCountdown>().Value;
              // The time in which the light shrinks, counted back from the end. It must be above
              // zero to be divided into steps, which is why CheckLanternConfig wants the delay
              // below the duration.
              const float shrinking = Settings().LanternDuration - Settings().LanternDiminishDelay;
              if (left > shrinking) return;
              const auto sizeAt = [shrinking](float seconds) {
                  return Lerp(Settings().LanternMinNormalizedRadius, Settings().LanternMaxNormalizedRadius,
                              InverseLerp(0, shrinking, seconds));
              };
              // Gives the size for now and for one second later, so that the view can glide
              // between them. With a duration of 20, a delay of 10 and sizes from 0.2 to 0.8,
              // shrinking starts at 10 seconds left; at 5 left the sizes are 0.5 and 0.44.
              Game().Replace(LanternNormalizedRadius{sizeAt(left), sizeAt(left - 1), 1});
          }) {}
};

// --- lit items

Vec2 GetLanternWorldPos() { return MapCamera().ViewportToWorld(BesidePanel(Settings().LanternViewportPosition)); }

// Call this only while the lantern burns, as the radius record is removed at its end. Items
// without a view can't be lit.
std::vector<GameEntity> GetCollectableOnCurrentLanternArea() {
    const Vec2 centre = GetLanternWorldPos();
    const float size = Game().Get<LanternNormalizedRadius>().NormalizedValue;
    // The size is a diameter, hence the half: 0.8 over a visible area of 9 by 16 gives a radius of
    // 3.6 in world units.
    const float radius = size / 2 * UprightWidth(MapCamera().Seen().Size());
    std::vector<GameEntity> lit;
    for (const GameEntity item : Game().Group(CollectablesMatcher)) {
        const auto* view = ViewOf<CollectableView>(item);
        if (view && view->Touches(centre, radius)) lit.push_back(item);
    }
    return lit;
}

void RemoveHighlight(GameEntity item) {
    item.Remove<LanternAffectedCollectable>();
    item.Set<TargetArrow>(false);
    item.Set<Outline>(false);
}

void Fade(GameEntity item, float amount) {
    float& timer = item.Get<LanternAffectedCollectable>().HighlightTimerValue;
    // The timer is tested before it is lowered, so a highlight goes on the call after the one that
    // used it up. A collected item loses its highlight whatever time is left.
    if (timer <= 0 || item.Has<Collected>()) return RemoveHighlight(item);
    timer -= amount;
}

void UpdateHighlights() {
    const std::vector<GameEntity> lit = GetCollectableOnCurrentLanternArea();
    for (const GameEntity item : lit) {
        const LanternAffectedCollectable* before = item.Find<LanternAffectedCollectable>();
        // The time in the light adds up: three updates give about 0.3, which then lasts for about
        // three updates outside.
        item.Replace(LanternAffectedCollectable{(before ? before->HighlightTimerValue : 0) + HighlightPerSecond});
        item.Set<Outline>(true);
        if (IsTutorialRunning(Lantern)) item.Set<TargetArrow>(true);
    }
    // The items lit above are in this group too and have to be skipped, or they would lose what
    // they have just gained.
    for (const GameEntity item : Game().Group(HighlightedMatcher)) {
        if (std::ranges::find(lit, item) == lit.end()) Fade(item, HighlightPerSecond);
    }
}

// While the lantern burns, it looks for items once a second. Afterwards the highlights fade ten times as fast.
class LanternUpdateAffectedCollectablesSystem {
public:
    // The highlights keep the system running after the countdown is gone, until the last one has
    // faded.
    static constexpr auto While = Any<LanternCountdown, LanternAffectedCollectable>();

    void Execute(GameContext& game, const Clock& clock) {
        if (IsBurning()) {
            const float countdown = game.Get<LanternCountdown>().Value;
            // The countdown changes once a second, so an equal value means that this second is
            // done. While the map is not being played the value is not noted, so the update is
            // made up for when play goes on.
            if (countdown == lastUpdate || !IsPlayed()) return;
            lastUpdate = countdown;
            return UpdateHighlights();
        }
        // Otherwise a new lantern whose countdown starts at the noted value would miss its first
        // update.
        lastUpdate = 0;
        if (game.Group(HighlightedMatcher).IsEmpty() || !IsPlayed()) return;
        for (const GameEntity item : game.Group(HighlightedMatcher)) Fade(item, clock.Delta());
    }

private:
    static bool IsPlayed() { return IsUserOnGameplay({.AllowBoosterUsage = true, .AllowTutorialUsage = true}); }

    float lastUpdate = 0;  // the countdown at that time
};

struct CleanupLanternSystem : OnBoosterEnd {
    explicit CleanupLanternSystem(Scope& burning)
        : OnBoosterEnd(Lantern, [&burning] {
              // If this is off, the items stay lit and the update system fades them by frame time.
              if (Settings().LanternDisableInstantlyOnComplete) {
                  for (const GameEntity item : Game().Group(HighlightedMatcher)) RemoveHighlight(item);
              }
              Game().RemoveIfPresent<LanternCountdown, LanternNormalizedRadius>();
              // Must come before the limits are restored, so that no pending delay narrows them
              // again.
              burning.End();
              RestoreZoomLimits();
          }) {}
};

// --- unlocking

void UnlockIfEnabled() {
    if (Settings().IsLanternBoosterEnabled) Game().Set<LanternUnlocked>(true);
}

struct LanternOnEnterMapSystem : Reactive {
    LanternOnEnterMapSystem()
        : Reactive(Added<MapPopulated>(), [](GameEntity) {
              if (Settings().IsLanternBoosterEnabled) OfferTutorial(Lantern);
          }) {}
};

}  // namespace

bool IsLanternUnlockedAndAvailableOnInventory() {
    return Settings().IsLanternBoosterEnabled && HasAnyConsumableAmount(Lantern) && IsUnlocked(Lantern);
}

void UnlockLanternForFree() {
    if (!Settings().IsLanternBoosterEnabled || IsUnlocked(Lantern)) return;
    // This sets the amount rather than adding to it, so a player who already holds lanterns must
    // be left out.
    if (!HasAnyConsumableAmount(Lantern)) SetConsumableAmount(Lantern, 1, "initial_free");
    Game().Set<LanternUnlocked>(true);
}

void CheckLanternConfig(const std::string& file, Problems& problems) {
    // Equal values are reported too, because they leave no time for shrinking.
    if (Settings().LanternDiminishDelay < Settings().LanternDuration) return;
    problems.Add(file, LineOf(ReadFile(file).value_or(""), {"LanternDiminishDelay"}),
                 "LanternDiminishDelay ({}) must be below LanternDuration ({})", Settings().LanternDiminishDelay,
                 Settings().LanternDuration);
}

LanternFeature::LanternFeature() : Feature("LanternFeature") {
    Add<LanternSystem>();
    Add<UpdateLanternCountdownSystem>();  // before the start, so that a tick in that frame takes no second away
    Add<LanternSetInitialCameraZoomSystem>(burning);
    Add<LanternActivateSystem>();
    Add<LanternUpdateEffectRadiusSystem>();
    Add<LanternUpdateAffectedCollectablesSystem>();
    Add<LanternOnEnterMapSystem>();
    Add<UnlockHeldBoosterSystem>(Lantern, UnlockIfEnabled);
    Add<UserDataSystem<LanternUnlocked>>();
    Add<CleanupLanternSystem>(burning);
}
