/*
 * Creates the map's camera and turns touches, the wheel and requests into its position and zoom.
 * Each frame the fingers either drag, pinch or leave the map gliding, and the wheel's zoom follows
 * after that. All of this goes through the camera service, which applies the limits, so the
 * systems here need not clamp positions themselves. A separate system applies the limits again
 * when the panel or the move area changes. Requests to show an area only set targets for position
 * and zoom.
 */
#include "game/map/camera/camera_feature.h"

#include "app/config/config.h"
#include "base/core/clock.h"
#include "engine/canvas/interface.h"
#include "engine/input/pointers.h"
#include "engine/scene/camera.h"
#include "engine/scene/templates.h"
#include "game/map/camera/camera_config.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/camera/camera_view.h"
#include "game/map/editor_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/model/modes/camera_settings_data.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_service.h"

namespace {

// A finger that rests this long before it lifts gives the map no inertia.
constexpr float RestSeconds = 0.1f;

constexpr float SecondsToArea = 1.5f;

// MapCamera() dereferences the camera's record, so the systems ask here first and stay idle while
// there is no map or camera.
bool HasMapCamera() {
    const GameContext& game = Game();
    return game.Has<MapDataRecord>() && game.Has<CameraRecord>();
}

bool IsDown(const Touch& touch) { return touch.Phase != TouchPhase::Ended && touch.Phase != TouchPhase::Cancelled; }

// The map goes along with what has moved on the screen.
void Drag(Vec2 from, Vec2 to) {
    // The camera moves against the finger. At 5 world units across 1000 pixels, a drag of 100
    // pixels to the right moves it 0.5 units to the left.
    const Camera& camera = MapCamera();
    PlaceCamera(camera.Owner().WorldPosition().XY() + camera.ToWorld(from) - camera.ToWorld(to));
}

void ZoomAbout(float zoom, Vec2 screen) {
    Config<CameraConfig>().ZoomOnInputPosition ? SetZoom(zoom, screen) : SetZoom(zoom);
}

}  // namespace

void InitializeCameraSystem::Initialise(GameContext& game) {
    if (game.Has<TrovaraLevelEditor>()) return;  // the editor has made its own
    Object& eye = The<Templates>().Make(MapCameraTemplate);
    // The order matters: SetZoom reads both this record and the zoom limits, so both must exist
    // before it is called.
    game.Replace(CameraRecord{eye.Get<Camera>()});
    eye.GetOrAdd<TrovaraCameraView>().Link(game.Holder<CameraRecord>());
    ResetZoomLimits();
    SetZoom(CurrentCameraSettings().InitialZoom);
    // Turning the screen or a change of the banner's room alters the margins of the move area.
    // Before the map is populated there is nothing to update.
    const auto updateBounds = [&game] {
        if (game.Has<MapPopulated>()) UpdateMoveAreaBounds();
    };
    turns = The<Interface>().OrientationChanged.Connect(updateBounds);
    if (AdService* ads = Maybe<AdService>()) bannerChanges = ads->BannerRoomChanged.Connect(updateBounds);
}

void InitializeCameraSystem::TearDown(GameContext& game) {
    turns.Stop();
    bannerChanges.Stop();
    // The camera is reached through its record, so it must be destroyed before the record is
    // removed.
    MapCamera().Owner().Destroy();
    game.Remove<CameraRecord>();
}

KeepCameraInsideSystem::KeepCameraInsideSystem()
    : Reactive(Added<BottomPanelHeight>() | Added<SidePanelWidth>() | Added<BottomPanelOpenFactor>() |
                   Removed<BottomPanelOpenFactor>() | Added<BottomPanelActive>() | Removed<BottomPanelActive>() |
                   Added<MoveAreaBounds>(),
               Always, [](std::span<const GameEntity>) {
                   if (!HasMapCamera()) return;
                   // Folding the panel at the side makes the map wider. Who sees as much as possible still does
                   // afterwards.
                   const bool isFarthest = CurrentZoom() >= CurrentZoomLimits().Farthest;
                   // The old limit had to be compared before this call replaces it. If the limit
                   // grows from 8 to 10, a camera at 8 goes to 10 and one at 6 stays. SetZoom also
                   // places the camera again, even at an unchanged zoom, which is what moves the
                   // map along with the panel.
                   ResetZoomLimits();
                   SetZoom(isFarthest ? CurrentZoomLimits().Farthest : CurrentZoom());
               }) {}

void UpdateCameraSystem::Execute(const Input& input, const Clock& clock) {
    const bool isTouched = !input.Touches().empty() || input.Wheel().Y != 0, isMoving = speed != Vec2{} || wheelZoom;
    if ((!isTouched && !isMoving) || !HasMapCamera()) return;

    if (IsCameraLocked() || The<ModalService>().HasAnyModalUi()) {
        // A finger that is still down when the lock ends stays without effect until a new touch
        // begins.
        isFree = false;
        speed = {};
        wheelZoom.reset();
        return;
    }
    const Touch* down[2] = {};
    int count = 0;
    for (const Touch& touch : input.Touches()) {
        // Each new finger decides again for all of them, so a second one on the interface also
        // stops the first from dragging.
        if (touch.Phase == TouchPhase::Began) isFree = !The<Pointers>().IsAnyInputOverInterface();
        // The count goes on past two, but only two fingers are stored. With three down, neither
        // following nor gliding runs and the map holds still.
        if (IsDown(touch) && count++ < 2) down[count - 1] = &touch;
    }
    // Unscaled time keeps the camera independent of the game's speed, and the cap keeps one long
    // frame from causing a leap.
    const float seconds = std::min(clock.UnscaledDelta(), static_cast<float>(Clock::LargestDelta));
    if (isFree && count == 1) {
        Follow(*down[0], seconds);
    } else if (isFree && count == 2) {
        Follow(*down[0], *down[1]);
    } else if (count == 0) {
        Glide(seconds);
    }

    FollowWheel(input, seconds);
}

void UpdateCameraSystem::Follow(const Touch& finger, float seconds) {
    sinceLastMove += seconds;
    if (finger.Phase == TouchPhase::Began) {
        speed = {};
        sinceLastMove = 0;
    } else if (finger.Phase == TouchPhase::Moved) {
        Drag(finger.Position - finger.Delta, finger.Position);
        // Frames without movement count too: 30 pixels after two frames of 0.02 seconds are 750
        // pixels a second, not 1500.
        speed = finger.Delta / sinceLastMove;
        sinceLastMove = 0;
    } else if (sinceLastMove > RestSeconds) {
        speed = {};
    }
}

// What lies under the two fingers stays under them. Those of the mouse may begin in one place, where a pixel more would
// be many times the distance, so the zoom begins only when they are as far apart as real ones can be.
void UpdateCameraSystem::Follow(const Touch& first, const Touch& second) {
    constexpr float Nearest = 60;  // pixels
    speed = {};
    const Vec2 a = first.Position, b = second.Position;
    const Vec2 aBefore = a - first.Delta, bBefore = b - second.Delta;
    // Going from 100 to 200 pixels apart halves the zoom value, which brings the map closer. From
    // 10 to 40 pixels both distances count as 60, so nothing zooms.
    const float apart = std::max(Distance(a, b), Nearest), apartBefore = std::max(Distance(aBefore, bBefore), Nearest);
    Drag((aBefore + bBefore) / 2, (a + b) / 2);
    if (apart != apartBefore) ZoomAbout(CurrentZoom() * apartBefore / apart, (a + b) / 2);
}

// A wheel turns in steps, which the map smooths out. Each notch enlarges by the same factor.
void UpdateCameraSystem::FollowWheel(const Input& input, float seconds) {
    constexpr float HalfTime = 0.04f, Near = 0.002f, PerNotch = 1.1f;
    const float notches = input.Wheel().Y;
    if (notches != 0 && !The<Pointers>().IsAnyInputOverInterface()) {
        const float change = CurrentCameraSettings().ZoomInverseDirection ? -notches : notches;
        // Builds on the pending target, so that quick notches add up: two of them at zoom 10 aim
        // at 12.1. The target is limited here because one out of reach would never be arrived at.
        wheelZoom = Limited(wheelZoom.value_or(CurrentZoom()) * std::pow(PerNotch, change), CurrentZoomLimits());
    }
    // Fingers take over from the wheel, or both would set the zoom in the same frame.
    if (!input.Touches().empty()) wheelZoom.reset();
    if (!wheelZoom) return;
    // The distance to the target halves every 0.04 seconds at any frame rate: from 5 towards 5.5,
    // the zoom is 5.25 after that time.
    const float left = (CurrentZoom() - *wheelZoom) * std::exp2(-seconds / HalfTime);
    const bool isThere = std::abs(left) < Near;
    ZoomAbout(isThere ? *wheelZoom : *wheelZoom + left, input.Pointer());
    if (isThere) wheelZoom.reset();
}

void UpdateCameraSystem::Glide(float seconds) {
    constexpr float Slowest = 1;  // pixels a second
    if (LengthSquared(speed) < Slowest) return;
    // Only the difference between the two points counts, so the start can be zero. At 600 pixels a
    // second, a frame of 1/60 second moves 10 pixels and leaves a speed of 433.5.
    Drag({}, speed * seconds);
    speed *= GlideLeftAfter(seconds);
}

CameraMoveToAreaSystem::CameraMoveToAreaSystem()
    : Reactive(Added<CameraMoveToAreaRequest>(), [](std::span<const GameEntity> requests) {
          const GameEntity area = AreaById(requests.front().Get<CameraMoveToAreaRequest>().AreaId);
          // A request for an unknown area is dropped.
          if (!area) return;
          GameContext& game = Game();
          // The position target goes on the camera's own entity, while the zoom target is unique
          // in the game.
          game.Holder<CameraRecord>().Replace(CameraTargetPosition{area.Get<Position3>().Value});
          game.Replace(CameraZoomTarget{CurrentCameraSettings().ZoomNextArea, SecondsToArea});
      }) {}

CameraFeature::CameraFeature() : Feature("CameraFeature") {
    Add<InitializeCameraSystem>();
    Add<KeepCameraInsideSystem>();
    Add<UpdateCameraSystem>();
    Add<CameraMoveToAreaSystem>();
}
