/*
 * Keeps what the camera shows in line with the loaded areas and three stored flags. ApplySwitches
 * carries the flags for effects and animations over to the camera and the areas, and
 * ShowLoadedAreas does so again for newly loaded areas before it places the camera and the
 * borders. The setters store the flag first, then change the scene and then raise their signal, so
 * a listener finds the new state in place.
 */
#include "editor/display.h"

#include "editor/level_editor.h"
#include "engine/draw/picture.h"
#include "engine/scene/camera.h"
#include "engine/scene/objects.h"
#include "engine/scene/sprite_view.h"
#include "game/map/areas/area_view.h"
#include "game/map/areas/mask_view.h"
#include "game/map/areas/static_areas.h"
#include "game/map/camera/camera_service.h"
#include "game/model/modes/camera_settings_data.h"
#include "game/model/worlds/post_effect_data.h"

namespace {

void CreateMapBorder(Object& parent, const Rect& world, std::string_view name) {
    const Picture* white = The<Pictures>().White();
    // Pictures measure 100 pixels to a unit: one that is 4 pixels wide needs a scale of 500 to
    // cover 20 units, since 4 / 100 * 500 = 20. The pivot is scaled alike, so that the picture's
    // lower left corner lies on world.Min.
    const Vec2 scale{100 * world.Width() / white->Size.X, 100 * world.Height() / white->Size.Y};
    Object& border = parent.NewChild(fmt::format("LevelEditorBorder {}", name));
    border.SetLocal({.Position = Vec3(world.Min + white->Pivot / 100 * scale), .Scale = Vec3(scale, 1)});
    Sprite& sprite = border.Add<SpriteView>().Change();
    sprite.Picture = white;
    sprite.Tint = {1, 0.2671497f, 0, 0.5f};
    sprite.Layer = SortingLayer::AboveAll;
}

}  // namespace

void LevelEditorDisplay::SetMasksVisible(bool isVisible) {
    if (std::exchange(masksVisible, isVisible) == isVisible) return;
    for (BaseLevelEditorLDElement* marker : editor.AllMarkers()) {
        if (auto* mask = dynamic_cast<LevelEditorMask*>(marker)) mask->View().SetShown(isVisible);
    }
    OnMasksVisibilityChanged.Raise(isVisible);
}

// Unlike the other two setters, this one applies and raises even if the flag stays the same.
void LevelEditorDisplay::SetEffectsActive(bool isActive) {
    isEffectsActive = isActive;
    ApplySwitches();
    OnEffectsVisibilityChanged.Raise(isActive);
}

void LevelEditorDisplay::SetStaticLevel(bool animationsRun) {
    if (std::exchange(isAnimationsActive, animationsRun) == animationsRun) return;
    ApplySwitches();
    OnStaticLevelActivityChanged.Raise(animationsRun);
}

void LevelEditorDisplay::ApplySwitches() {
    const PostEffect effect = PostEffectOf(isEffectsActive ? editor.CurrentMap() : nullptr);
    MapCamera().Grade = effect.Grade;
    MapCamera().Blur = effect.Blur;
    for (const auto& area : editor.LoadedAreas()) {
        if (area->View().Lights) area->View().Lights->SetActive(isEffectsActive);
        SetAllAnimationsInArea(area->View(), isAnimationsActive);
    }
}

void LevelEditorDisplay::ShowLoadedAreas() {
    // Comes before the check for no areas, so that the old borders vanish in that case too.
    if (borders) borders->DestroyNow();
    if (editor.LoadedAreas().empty()) return;
    ApplySwitches();
    const Rect start = editor.LoadedAreas().front()->Bounds();
    Rect all = start;
    for (const auto& area : editor.LoadedAreas()) all = all.Joined(area->Bounds());
    SetupCamera(all, start);
    CreateMapBorders(all);
}

void LevelEditorDisplay::SetupCamera(const Rect& areas, const Rect& start) {
    const CameraSettingsData& settings = CurrentCameraSettings();
    // The margin is a share of the size and counts on both sides: at 0.15, areas 100 units wide
    // give a move area of 130.
    const float margin = settings.HasLevelEditorOverride ? settings.AdditionalLevelEditorBounds : 0.15f;
    StopCamera();
    SetMoveArea(Rect::Around(areas.Centre(), areas.Size() * (1 + 2 * margin)));
    MapCamera().Owner().SetWorldPosition(Vec3(start.Centre(), settings.PosZ));
    SetZoom(0.6f * start.Height());  // the whole zone, between the two bars
}

void LevelEditorDisplay::CreateMapBorders(const Rect& inner) {
    const CameraSettingsData& settings = CurrentCameraSettings();
    if (settings.HasLevelEditorOverride && !settings.DrawMapBorders) return;
    const Rect outer = inner.Grown(20);
    Object& all = The<Objects>().New("LevelEditorBorders");
    borders = all.Ref();
    // The left and right strips are only as high as the areas, while the bottom and top ones span
    // the whole outer width. No corner is covered twice, which would show through the
    // half-transparent tint.
    CreateMapBorder(all, {{outer.Min.X, inner.Min.Y}, {inner.Min.X, inner.Max.Y}}, "left");
    CreateMapBorder(all, {{inner.Max.X, inner.Min.Y}, {outer.Max.X, inner.Max.Y}}, "right");
    CreateMapBorder(all, {outer.Min, {outer.Max.X, inner.Min.Y}}, "bottom");
    CreateMapBorder(all, {{outer.Min.X, inner.Max.Y}, outer.Max}, "top");
}

void LevelEditorDisplay::MoveCamera(Vec2 position, double seconds) {
    // An earlier tween that went on running would pull the camera towards its own target.
    StopCamera();
    moveCameraTween =
        The<Tweens>().Each(life, MapCamera().Owner().WorldPosition().XY(), position, seconds, PlaceCamera);
}
