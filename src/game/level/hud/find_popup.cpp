/*
 * Shows a bubble over a find on the map and takes it away again. A collected entity reaches Show,
 * where the progress popup fills in the numbers of its group and calls ShowAbove, which places the
 * bubble and starts its slide and its timer. Both belong to the scope WhileShown, so reopening
 * that scope drops whatever was still pending for the bubble before.
 */
#include "game/level/hud/find_popup.h"

#include "app/config/config.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/camera.h"
#include "engine/tween/tween.h"
#include "game/level/hud/bottom_panel.h"
#include "game/level/hud/hud_config.h"
#include "game/level/hud/item_card.h"
#include "game/level/hud/trovara_game_ui_view.h"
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

constexpr float AboveThing = 74, Margin = 24, TipMargin = 40;
// Y grows upwards here, so the bubble rises 28 units as it appears and sinks by as much when it
// goes.
constexpr Vec2 Below{0, -28};
constexpr double SlideSeconds = 0.25, StaysSeconds = 3;

}  // namespace

void FindBubble::Describe(Names& names) { names("Place", place)("Bubble", bubble)("Tip", tip); }

void FindBubble::OnLinked() {
    const GameEntity self = LinkedEntity();
    Listeners.On<Added<Collected>>(self, [this](GameEntity found) {
        if (found.Has<CollectableClicked>() && !found.Has<Initializing>()) Show(found);
    });
    Listeners.On<Added<InputDown>>(self, [this] { Hide(); });
    Listeners.On<Added<CameraTargetPosition>>(self, [this] {
        // With the default of 0 the bubble goes at once; with 0.5 it goes half a second later,
        // unless its own timer comes first. An ended scope has no bubble to time, so that case
        // takes the direct way too.
        if (SecondsAfterCameraMove <= 0 || WhileShown.HasEnded()) return Hide();
        The<Tweens>().After(WhileShown, SecondsAfterCameraMove, [this] { Hide(); }).On(Time::Real);
    });
    Listeners.On<Added<MapComplete>>(self, [this] {
        constexpr double UntilPraise = 1;  // which appears in the middle of the screen
        The<Tweens>().After(WhileShown, UntilPraise, [this] { Hide(); }).On(Time::Real);
    });
    Listeners.On<Added<MapDataRecord>>(self, [this] { Hide(); });
    Listeners.On<Removed<MapDataRecord>>(self, [this] { Hide(); });
}

// Keeps the bubble on the visible map, with its tip over the thing.
void FindBubble::ShowAbove(Vec2 inWorld, float height, double delay) {
    const Vec2 thing = OwnCanvas().FromScreen(MapCamera().ToScreen(inWorld));
    const float room = Margin + place.Bounds().Width() / 2;
    // For a place 200 wide, room is 124. With a tray of 300 on a canvas of 1920, x stays between
    // 424 and 1796, so a thing at 380 gets its bubble at 424.
    const float x = std::clamp(thing.X, SidePanelRoom() + room, OwnCanvas().Size().X - room);
    const float y = std::min(thing.Y + height, OwnCanvas().Size().Y - Margin - bubble.Bounds().Height());
    place.PlaceAt({x, y}, {0.5f, 0});
    PlaceOverHud(Root());  // below the finds that fly
    // The tip makes up for the shift of the bubble, but stays 40 units from its corners. A bubble
    // 200 wide gives a reach of 60, and the thing at 380 under a bubble at 424 moves the tip by
    // -44. The lower limit of 0 keeps the range valid for narrow bubbles.
    const float reach = std::max(bubble.Bounds().Width() / 2 - TipMargin, 0.0f);
    tip.SetShift({std::clamp(thing.X - x, -reach, reach), tip.Shift().Y});
    // Comes before the slide and the timer, which live in this scope, and drops the timer of the
    // last bubble, which would hide this one too early.
    WhileShown.Reopen(WhileLinked);
    // Unseen until the delay is over, even if the last bubble was still showing.
    bubble.SetAlpha(0);
    Slide(1, Below, {}, delay);
    The<Tweens>().After(WhileShown, delay + StaysSeconds, [this] { Hide(); }).On(Time::Real);
}

void FindBubble::Hide() {
    // Also cancels a bubble that is still waiting for its delay. Its alpha is 0, so no slide is
    // needed.
    WhileShown.Reopen(WhileLinked);
    if (bubble.Alpha() > 0) Slide(0, bubble.Shift(), Below, 0);
}

// A popup has opened, so the bubble is hidden.
void FindBubble::OnDisabled() {
    // Ended, not reopened: nothing may run until the next ShowAbove opens the scope again.
    WhileShown.End();
    bubble.SetAlpha(0);
}

void FindBubble::Slide(float alpha, Vec2 from, Vec2 to, double delay) {
    bubble.SetShift(from);
    The<Tweens>().To<WidgetAlpha>({WhileShown, bubble}, alpha, SlideSeconds).Delay(delay).On(Time::Real);
    The<Tweens>()
        .To<WidgetShift>({WhileShown, bubble}, to, SlideSeconds)
        .Delay(delay)
        .Curve(ease::OutBack)
        .On(Time::Real);
}

void CollectableGroupProgressPopup::Describe(Names& names) {
    FindBubble::Describe(names);
    names("Picture", Picture)("Found", Found)("Total", Total)("Complete", Complete);
}

void CollectableGroupProgressPopup::Show(GameEntity found) {
    const ItemId* id = found.Find<ItemId>();
    const ItemData* item = id ? FindItemDataById(id->Value) : nullptr;
    const GameModeData* mode = GetCurrentMode();
    // Past this line id is not null either, since an item is only found through it.
    if (!item || !mode) return;
    if (mode->UseCustomGameUi && !mode->PlayFlyingCollectables) return;  // such a HUD counts the finds in its own way
    // A mode of single items shows 1 of 1, which also counts as complete below.
    const GroupProgress progress = ShowsSingleItems(*mode) ? GroupProgress{1, 1} : ProgressOfGroup(id->Value);
    Picture = item->Icon.Key;
    Found = progress.Found;
    Total = progress.Total;
    Complete = progress.Found == progress.Total;

    const Vec2 place = found.Get<Position3>().Value.XY();
    ShowAbove(place, AboveThing, mode->ItemCollectedPopupShowDelay);
    if (!*Complete || !mode->HasCategoryCompleteConfetti || !Config<HudConfig>().ConfettiOnCategoryComplete) return;
    // The scale is 1 at the reference zoom and 2 when CurrentZoom is twice that.
    const float scale = CurrentZoom() / Config<CameraConfig>().WorldUiCameraZoom;
    // Must follow ShowAbove, which reopens this scope. If the bubble is hidden before the delay is
    // over, the confetti is dropped with it.
    Later(WhileShown, mode->ItemCollectedPopupShowDelay, [place, scale] {
        CreateEffect("GroupConfetti", EffectPosition{Vec3(place)}, EffectScale{{scale, scale, 1}});
    });
}
