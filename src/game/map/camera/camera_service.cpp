#include "game/map/camera/camera_service.h"

#include "app/config/config.h"
#include "ecs/contexts.h"
#include "ecs/value_of.h"
#include "engine/canvas/interface.h"
#include "engine/scene/camera.h"
#include "engine/scene/stage.h"
#include "game/map/camera/camera_config.h"
#include "game/map/camera/camera_records.h"
#include "game/map/editor_records.h"
#include "game/map/map_service.h"
#include "game/map/scene/scene_config.h"
#include "game/model/modes/camera_settings_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/map_loading_options.h"
#include "game/model/worlds/post_effect_data.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/ad_service.h"
#include "services/ads/banner_room.h"
#include "ui/views/views.h"

namespace {

// A landscape view is lower, so it shows less of the clouds beyond the open areas.
constexpr float MarginOnLandscape = 0.6f;

// A map that zooms in at its start begins this much farther out.
constexpr float FartherAtStart = 3;

// What the HUD's panel covers when it is open.
Covered OpenPanel() {
    const BottomPanelHeight* height = Game().Find<BottomPanelHeight>();
    const SidePanelWidth* width = Game().Find<SidePanelWidth>();
    if (!height && !width) return {};  // there is no HUD
    const Vec2 screen = The<Stage>().Screen();
    const float scale = The<Views>().On(CanvasType::Game).ScaleFactor();
    return {.Left = width ? width->Value * scale / screen.X : 0,
            .Bottom = height ? height->Value * scale / screen.Y : 0};
}

float PanelOpenFactor() {
    const BottomPanelOpenFactor* open = Game().Find<BottomPanelOpenFactor>();
    return open ? open->Value : Game().Has<BottomPanelActive>() ? 1.0f : 0.0f;
}

// The fraction of the screen's width that the panel at the left covers now.
float PanelCovers() { return PanelOpenFactor() * OpenPanel().Left; }

bool HasRoomForBanner() {
    const AdService* ads = Maybe<AdService>();
    return ads && ads->HasRoomForBanner();
}

// The bottom panel stands on the banner and the lower safe area, and its published height includes neither.
float BottomCovered() {
    const float banner = HasRoomForBanner() ? BannerRoom::Height * The<Views>().On(CanvasType::Game).ScaleFactor() : 0;
    return (The<Interface>().Safe().Bottom + banner) / The<Stage>().Screen().Y + PanelOpenFactor() * OpenPanel().Bottom;
}

// The part of the screen that a camera which shows the whole area may fill with it.
MapSight SightBetweenHud(const CameraSettingsData& settings) {
    const Vec2 screen = The<Stage>().Screen();
    const SafeArea safe = The<Interface>().Safe();
    const float scale = The<Views>().On(CanvasType::Game).ScaleFactor();
    constexpr float RoomBelow = 36;  // on a landscape screen, where the panel stands at the left
    const float panel = The<Interface>().IsLandscape() ? RoomBelow : settings.HudHeightBottom;
    const float bottom = panel + (HasRoomForBanner() ? BannerRoom::Height : 0);
    return {screen,
            {.Left = safe.Left / screen.X + OpenPanel().Left,
             .Bottom = (safe.Bottom + bottom * scale) / screen.Y,
             .Right = safe.Right / screen.X,
             .Top = (safe.Top + settings.HudHeightTop * scale) / screen.Y}};
}

}  // namespace

const CameraSettingsData& CurrentCameraSettings() {
    const MapData* map = CurrentMap();
    const GameModeData* mode = map ? &ModeOf(*map) : nullptr;
    return mode && mode->HasCameraSettingOverride ? *mode->CameraSettingsOverride
                                                  : *Config<CameraConfig>().CameraSettings;
}

Camera& MapCamera() { return *Game().Get<CameraRecord>().Value; }

void SetupCamera() {
    const CameraSettingsData& settings = CurrentCameraSettings();
    ShowPostEffect();
    UpdateMoveAreaBounds();
    MapCamera().Owner().SetWorldPosition(Vec3(PositionOf(*CurrentMapOptions()->Areas.front()), settings.PosZ));
    SetZoom(settings.InitialZoom + (settings.StartLevelWithInitialZoom ? 0 : FartherAtStart));
    Game().Replace(CameraZoomTarget{settings.InitialZoom, settings.InitialZoomDuration});
}

void ShowPostEffect() {
    const PostEffect effect = PostEffectOf(CurrentMap());
    MapCamera().Grade = effect.Grade;
    MapCamera().Grade.Filter = effect.Grade.Filter * Config<LightingConfig>().AmbientColor;
    MapCamera().Blur = effect.Blur;
}

void UpdateMoveAreaBounds() {
    const CameraSettingsData& settings = CurrentCameraSettings();
    Rect area = UnlockedAreasBounds();
    const float bottom = HasRoomForBanner() ? settings.MoveAreaMarginBottomWithBanner : settings.MoveAreaMarginBottom;
    const float share = 2 * (The<Interface>().IsLandscape() ? MarginOnLandscape : 1);
    area.Min -= Vec2{2 * settings.MoveAreaMarginLeft, share * bottom};
    area.Max += Vec2{2 * settings.MoveAreaMarginRight, share * settings.MoveAreaMarginTop};
    SetMoveArea(area);
}

void SetMoveArea(const Rect& area) {
    Game().Replace(MoveAreaBounds{area});
    ResetZoomLimits();
}

void ResetZoomLimits() {
    const CameraSettingsData& settings = CurrentCameraSettings();
    const MapSight besidePanel{The<Stage>().Screen(), {.Left = PanelCovers()}};
    const MoveAreaBounds* area = Game().Find<MoveAreaBounds>();
    const MapData* map = CurrentMap();
    const bool asAuthored = map && ModeOf(*map).ForceCameraSettingsForThisMode;
    ZoomLimits limits{settings.MaxZoomIn, area ? FarthestZoom(settings, besidePanel, area->Value, asAuthored)
                                               : FarthestZoom(settings, besidePanel.Screen)};
    // The editor's window is wide and the areas are upright, so it may look past their sides to show them whole.
    if (area && Game().Has<TrovaraLevelEditor>()) limits.Farthest = area->Value.Height() / 2;
    if (area && settings.ShowsWholeArea) {
        const Rect seen = SightBetweenHud(settings).From({}, 1);
        const float zoom = std::max(area->Value.Width() / seen.Width(), area->Value.Height() / seen.Height());
        limits = {zoom, zoom};
    }
    if (const NarrowedZoomLimits* range = Game().Find<NarrowedZoomLimits>()) {
        limits = {Limited(range->Nearest, limits), Limited(range->Farthest, limits)};
    }
    Game().Replace(CameraMaxZoomIn{limits.Nearest});
    Game().Replace(CameraMaxZoomOut{limits.Farthest});
}

void NarrowZoomLimits(ZoomLimits range) {
    Game().Replace(NarrowedZoomLimits{range.Nearest, range.Farthest});
    ResetZoomLimits();
}

void RestoreZoomLimits() {
    Game().RemoveIfPresent<NarrowedZoomLimits>();
    ResetZoomLimits();
}

MapSight CurrentSight() {
    const Vec2 screen = The<Stage>().Screen();
    if (CurrentCameraSettings().ShowsWholeArea) return {screen, {}};
    const SafeArea safe = The<Interface>().Safe();
    return {screen,
            {.Left = safe.Left / screen.X + PanelCovers(),
             .Bottom = BottomCovered(),
             .Right = safe.Right / screen.X,
             .Top = safe.Top / screen.Y}};
}

Rect SeenByPlayer() {
    const Camera& camera = MapCamera();
    return CurrentSight().From(camera.Owner().WorldPosition().XY(), camera.HalfHeight);
}

void PlaceCamera(Vec2 at) {
    Camera& camera = MapCamera();
    const MoveAreaBounds* area = Game().Find<MoveAreaBounds>();
    if (const CameraSettingsData& settings = CurrentCameraSettings(); area && settings.ShowsWholeArea) {
        const Rect seen = SightBetweenHud(settings).From({}, camera.HalfHeight);
        return camera.Owner().SetWorldPosition(area->Value.Centre() - seen.Centre());
    }
    // The map extends under a notch, because there is nothing else to show there. Zooming in lets the player bring
    // those items out.
    const MapSight sight{The<Stage>().Screen(), {.Left = PanelCovers(), .Bottom = BottomCovered()}};
    Vec2 allowed = area ? KeptInside(at, camera.HalfHeight, sight, area->Value) : at;
    // The editor can centre any place, so that no panel has to cover it.
    if (area && Game().Has<TrovaraLevelEditor>()) allowed = area->Value.Clamp(at);
    if (allowed != camera.Owner().WorldPosition().XY()) camera.Owner().SetWorldPosition(allowed);
}

// How far to the right of the screen's middle that of the visible map lies, in the world.
static Vec2 PushedAside() { return {PanelCovers() * MapCamera().Seen().Width() / 2, 0}; }

Vec2 LookedAt() { return MapCamera().Owner().WorldPosition().XY() + PushedAside(); }
void LookAt(Vec2 place) { PlaceCamera(place - PushedAside()); }

Vec2 BesidePanel(Vec2 viewport) { return {Lerp(PanelCovers(), 1.0f, viewport.X), viewport.Y}; }

ZoomLimits CurrentZoomLimits() { return {Game().Get<CameraMaxZoomIn>().Value, Game().Get<CameraMaxZoomOut>().Value}; }

float CurrentZoom() { return MapCamera().HalfHeight; }

void SetZoom(float zoom) { SetZoom(zoom, The<Stage>().Screen() / 2); }

void SetZoom(float zoom, Vec2 screen) {
    Camera& camera = MapCamera();
    const Vec2 before = camera.ToWorld(screen);
    const ZoomLimits limits = CurrentZoomLimits();
    camera.HalfHeight = CurrentCameraSettings().IsZoomAllowed ? Limited(zoom, limits) : limits.Farthest;
    PlaceCamera(camera.Owner().WorldPosition().XY() + before - camera.ToWorld(screen));
    Game().Replace(CameraZoom{camera.HalfHeight});
}

void CameraLock::Change(int by) {
    GameContext* game = Maybe<GameContext>();
    if (!game) return;  // the game is shutting down
    game->Replace(CameraLockCount{ValueOf<CameraLockCount>() + by});
}

bool IsCameraLocked() { return ValueOf<CameraLockCount>() > 0; }
