#include "game/level/hud/find_popup.h"

#include "app/config/config.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/camera.h"
#include "engine/tween/tween.h"
#include "game/level/hud/hud_config.h"
#include "game/level/hud/item_card.h"
#include "game/map/camera/camera_config.h"
#include "game/map/camera/camera_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/input_records.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/items/item_data.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/effects/effect_view.h"

namespace {

constexpr float AboveThing = 74, HalfWidth = 130, Margin = 24;
constexpr Vec2 Below{0, -28};
constexpr double SlideSeconds = 0.25;

}  // namespace

void CollectableGroupProgressPopup::Describe(Names& names) {
    names("Picture", Picture)("Found", Found)("Total", Total)("Complete", Complete);
    names("Place", place)("Bubble", bubble)("Tip", tip);
}

void CollectableGroupProgressPopup::OnLinked() {
    const GameEntity self = LinkedEntity();
    Heard.On<Added<Collected>>(self, [this](GameEntity item) { Show(item); });
    Heard.On<Added<InputDown>>(self, [this] { Hide(); });
    Heard.On<Added<CameraTargetPosition>>(self, [this] { Hide(); });
    Heard.On<Added<MapDataRecord>>(self, [this] { Hide(); });
    Heard.On<Removed<MapDataRecord>>(self, [this] { Hide(); });
}

// Shown only for an item that was tapped, not for one that was collected directly.
void CollectableGroupProgressPopup::Show(GameEntity found) {
    const ItemId* id = found.Find<ItemId>();
    const ItemData* item = id ? FindItemDataById(id->Value) : nullptr;
    if (!item || !found.Has<CollectableClicked>() || found.Has<Initializing>()) return;

    const GameModeData* mode = GetCurrentMode();
    if (!mode) return;
    const GroupProgress progress = ShowsSingleItems(*mode) ? GroupProgress{1, 1} : ProgressOfGroup(id->Value);
    Picture = item->Icon.Key;
    Found = progress.Found;
    Total = progress.Total;
    Complete = progress.Found == progress.Total;

    const Vec2 place = found.Get<Position3>().Value.XY();
    PointAt(On().FromScreen(MapCamera().ToScreen(place)));
    moving.Reopen(WhileLinked);
    bubble.SetAlpha(0);
    Slide(1, Below, {}, mode->ItemCollectedPopupShowDelay);
    if (!*Complete || !mode->HasCategoryCompleteConfetti || !Config<HudConfig>().ConfettiOnCategoryComplete) return;
    const float scale = CurrentZoom() / Config<CameraConfig>().WorldUiCameraZoom;
    Later(moving, mode->ItemCollectedPopupShowDelay, [place, scale] {
        CreateEffect("GroupConfetti", EffectPosition{Vec3(place)}, EffectScale{{scale, scale, 1}});
    });
}

// Keeps the bubble on the screen, with its tip over the item.
void CollectableGroupProgressPopup::PointAt(Vec2 thing) {
    const float x = std::clamp(thing.X, Margin + HalfWidth, On().Size().X - Margin - HalfWidth);
    place.SetShift({x - place.Bounds().Width() / 2, thing.Y + AboveThing});
    tip.SetShift({thing.X - x, tip.Shift().Y});
}

void CollectableGroupProgressPopup::Hide() {
    moving.Reopen(WhileLinked);
    if (bubble.Alpha() > 0) Slide(0, bubble.Shift(), Below, 0);
}

// A popup has opened, so the bubble is hidden.
void CollectableGroupProgressPopup::OnDisabled() {
    moving.End();
    bubble.SetAlpha(0);
}

void CollectableGroupProgressPopup::Slide(float alpha, Vec2 from, Vec2 to, double delay) {
    bubble.SetShift(from);
    The<Tweens>().To<WidgetAlpha>({moving, bubble}, alpha, SlideSeconds).Delay(delay).On(Time::Real);
    The<Tweens>().To<WidgetShift>({moving, bubble}, to, SlideSeconds).Delay(delay).Curve(ease::OutBack).On(Time::Real);
}
