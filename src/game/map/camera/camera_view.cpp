/*
 * Turns camera requests into tweens and keeps CurrentAreaId in step with the camera's place.
 * Targets arrive as records, a position on the view's own entity and a zoom or hint on the game,
 * and each starts a tween that steps through the camera service while a lock holds off touches.
 * Separately, the late update looks for the area under the camera.
 */
#include "game/map/camera/camera_view.h"

#include "app/config/config.h"
#include "app/config/config_catalog.h"
#include "engine/canvas/interface.h"
#include "engine/scene/camera.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/editor_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "ui/themes/theme_config.h"

namespace {

constexpr double SecondsToPlace = 1.5, SecondsToHint = 1;

}  // namespace

void TrovaraCameraView::OnLinked() {
    Listeners.On<SelfAdded<CameraTargetPosition>>(
        LinkedEntity(), [this](const CameraTargetPosition& target) { GoTo(target.Value.XY()); });
    Listeners.On<Added<CameraZoomTarget>>(
        Game(), [this](const CameraZoomTarget& target) { ZoomTo(target.ZoomTarget, target.Duration); });
    Listeners.On<Added<HintTarget>>(Game(), [this](GameEntity item) { GoToHint(item); });
    // Cancels moves whose targets were on the previous map.
    Listeners.On<Added<MapDataRecord>>(Game(), [this] {
        hintMove.Kill();
        move.Kill();
        zooming.Kill();
    });
    The<Interface>().Resized.Connect(WhileLinked, [] {
        // The limits are computed for the new size first. Setting the unchanged zoom again then
        // clamps it to them.
        ResetZoomLimits();
        SetZoom(CurrentZoom());
    });
    ShowTheme();
    ConfigCatalog* configs = Maybe<ConfigCatalog>();  // absent where maps are only checked
    if (!configs) return;
    configs->Changed.Connect(WhileLinked, [this](std::string_view config) {
        if (config == "Theme") ShowTheme();
    });
}

void TrovaraCameraView::ShowTheme() { Owner().Get<Camera>()->Background = Config<ThemeConfig>().CameraBackgroundColor; }

void TrovaraCameraView::OnLate() {
    const Vec2 place = Owner().WorldPosition().XY();
    // A camera at rest needs no search. In the level editor lastPlace is not updated, so a move
    // made there is noticed once the editor is gone.
    if (place == lastPlace || Game().Has<TrovaraLevelEditor>()) return;
    lastPlace = place;
    for (const GameEntity area : Game().Group(AreaMatcher)) {
        // The first area that contains the place wins. Outside all areas nothing matches, and the
        // last area stays current.
        if (!AreaBounds(area).Contains(place)) continue;
        const std::string& id = area.Get<AreaId>().Value;
        if (Game().Get<CurrentAreaId>().Value != id) Game().Replace(CurrentAreaId{id});
        return;
    }
}

void TrovaraCameraView::GoTo(Vec2 place) {
    // A hint move would steer the same camera, so it is stopped. The previous move is completed
    // before LookedAt is read as the new start.
    hintMove.Kill();
    move.Complete();
    move = The<Tweens>().Each(WhileLinked, LookedAt(), place, SecondsToPlace, LookAt);
    HoldUntilDone(move.Curve(ease::InOutSine)).Forget();
}

// Zooms in fully and centres the item.
void TrovaraCameraView::GoToHint(GameEntity item) {
    // Place and zoom share one vector, with the zoom as Z, so that a single tween and curve drive
    // both.
    const Vec3 from(LookedAt(), CurrentZoom());
    const Vec3 to(item.Get<Position3>().Value.XY(), CurrentZoomLimits().Nearest);
    hintMove = The<Tweens>().Each(WhileLinked, from, to, SecondsToHint, [](Vec3 now) {
        SetZoom(now.Z);
        LookAt(now.XY());
    });
    HoldUntilDone(hintMove.Curve(ease::InOutSine)).Forget();
}

void TrovaraCameraView::ZoomTo(float zoom, double seconds) {
    zooming.Complete();
    zooming = The<Tweens>().Each(WhileLinked, CurrentZoom(), zoom, seconds, [](float now) { SetZoom(now); });
    HoldUntilDone(zooming.Curve(ease::InOutSine)).Forget();
}

Task<> TrovaraCameraView::HoldUntilDone(Tween motion) {
    // The lock lives in the coroutine's frame across the wait. Overlapping moves each hold their
    // own, so touches return only after the last one ends.
    const CameraLock lock;
    co_await motion;
}
