/*
 * Both views turn a press into a UseBoosterRequest and leave the use itself to the handler of that
 * request. The tutorial overlay does not close on its own press: it waits until
 * CompassTutorialActive is removed or a BoosterUsed record names the compass. The time button
 * either spends a held hourglass or offers a video that pays for one, and the video leads to the
 * same request only if the map is still in its timeout.
 */
#include "game/level/booster_ui/booster_views.h"

#include "engine/canvas/interface.h"
#include "game/boosters/activation/booster_records.h"
#include "game/economy/inventory/inventory.h"
#include "game/level/hud/bottom_panel.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "services/ads/paid_video.h"

namespace {

constexpr ConsumableType Hourglass = ConsumableType::Hourglass;

void RequestUse(ConsumableType type) { Game().Create(UseBoosterRequest{FindBooster(type)}); }

}  // namespace

void CompassTutorialView::Describe(Names& names) {
    names("Veil", veil)("CircleHighlight", circleHighlight)("Bubble", bubble);
    names("UseCompass", &CompassTutorialView::OnTargetButtonClicked);
}

void CompassTutorialView::OnLinked() {
    if (!Game().Has<CompassTutorialActive>()) return Close();
    // Going back runs the button's handler, so it uses the compass instead of dismissing the
    // overlay.
    backEntry.emplace(*this, [this] { OnTargetButtonClicked(); });
    CentreOnMap(Listeners, bubble);
    Listeners.On<Removed<CompassTutorialActive>>(LinkedEntity(), [this] { Close(); });
    Listeners.On<Added<BoosterUsed>>(LinkedEntity(), [this](const BoosterUsed& used) {
        if (used.Booster->Type == ConsumableType::Compass) Close();
    });
}

void CompassTutorialView::OnFrame() {
    constexpr float Radius = 76, Softness = 14;
    circleHighlight.Show();
    // The id comes from the template's TargetElementId attribute and is looked up again each
    // frame, so the hole follows a button that moves or appears late.
    const Widget target = The<Interface>().FindById(The<Interface>().Attribute(TemplateName(), "TargetElementId"));
    if (!target) return;
    const Vec2 centre = OwnCanvas().BoundsOf(target).Centre();
    circleHighlight.PlaceAt(centre);
    // The hole starts as a point, so its size comes from Radius alone and not from the bounds of
    // the button.
    veil.SetHole(Rect{centre, centre}.Grown(Radius), Radius, Softness);
}

void CompassTutorialView::OnTargetButtonClicked() { RequestUse(ConsumableType::Compass); }

void AddTimeButton::Describe(Names& names) {
    DescribeButton(names);
    names("SecondsToAdd", SecondsToAdd);
}

void AddTimeButton::DescribeButton(Names& names) {
    names("Amount", Amount)("OffersVideo", OffersVideo)("AddTime", &AddTimeButton::AddTime);
}

// With rewards allowed, holding 0 hourglasses offers the video and holding 1 spends it. With
// AllowRewardView false, even 0 leads to a plain use request.
bool AddTimeButton::IsOnRVMode() const { return AllowRewardView && !HasAnyConsumableAmount(Hourglass); }

void AddTimeButton::OnLinked() {
    Listeners.On<Added<InventoryConsumableChange>>(LinkedEntity(), [this](const InventoryConsumableChange& change) {
        if (change.Delta > 0) RefreshAmount();  // a use closes the popup, which should not change while it goes
    });
    // The listener reports only later changes, so the first amount has to be read here.
    RefreshAmount();
    SetSecondsToAdd();
}

void AddTimeButton::RefreshAmount() {
    Amount = HeldAmount(Hourglass);
    OffersVideo = IsOnRVMode();
}

void AddTimeButton::SetSecondsToAdd() {
    // Without a current mode the shown value stays as it is. The leading colons are needed because
    // the plain name means the member inside this class.
    if (const GameModeData* mode = GetCurrentMode()) SecondsToAdd = ::SecondsToAdd(*mode, CurrentMapOptions());
}

void AddTimeButton::AddTime(const Act& act) { IsOnRVMode() ? ShowRvAndUseBooster(act.Widget) : RequestUse(Hourglass); }

void AddTimeButton::ShowRvAndUseBooster(Widget button) {
    const GameModeData* mode = GetCurrentMode();
    const std::string location = "rv_add_time" + (mode ? "_" + UnderscoreTypeName(mode->Type) : "");
    // The player keeps the hourglass if the map has been left or restarted during the video.
    PayForVideo(*this, {AdFeature, location}, button, [location] {
        // The hourglass is added before the request, so that the use finds one to spend.
        AddConsumable(Hourglass, 1, location);
        if (IsPlayingMap() && Game().Has<Timeout>()) RequestUse(Hourglass);
    });
}
