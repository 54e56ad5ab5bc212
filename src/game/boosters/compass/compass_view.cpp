/*
 * Shows the compass while it is active and turns its needle to the flagged item. ActiveBooster
 * opens and dismisses the view, and CompassTarget hands it the item. Each frame it places itself,
 * looks at intervals for a nearer item and eases the needle towards the target; the rose then
 * follows the needle's new angle.
 */
#include "game/boosters/compass/compass_view.h"

#include "app/config/config.h"
#include "base/math/random.h"
#include "base/math/smooth.h"
#include "engine/canvas/canvas.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/boosters/compass/compass_service.h"
#include "game/map/camera/camera_service.h"
#include "game/map/placement_records.h"
#include "game/model/config/compass_config.h"
#include "game/model/products/consumable_data.h"

namespace {

constexpr float RotationSmoothTime = 0.2f, MaxSpeed = 1500;  // of the needle, in seconds and degrees per second
constexpr float RefreshDelay = 0.35f;                        // seconds between two searches for a nearer item
constexpr float PulseDistance = 2.5f;                        // in world units

}  // namespace

void FollowRotation::Update(const Widget& follower, const Widget& target, float seconds) {
    // Speed carries over from one call to the next, so each follower needs a FollowRotation of its
    // own.
    follower.SetTurn(SmoothAngle(follower.Turn(), target.Turn(), Speed, SmoothTime, seconds));
}

void CompassView::Describe(Names& names) {
    names("IsPulsing", IsPulsing)("OffsetParent", offsetParent)("Visuals", visuals)("Instrument", instrument);
    names("Needle", needle)("Rose", rose);
}

void CompassView::OnLinked() {
    const GameEntity self = LinkedEntity();
    Listeners.On<Added<ActiveBooster>>(self, [this] {
        if (IsBoosterActive(ConsumableType::Compass)) Open();
    });
    Listeners.On<Removed<ActiveBooster>>(self, [this] {
        // Nothing happens if the view is not open, or if a compass is active again by now.
        if (isOpen && !IsBoosterActive(ConsumableType::Compass)) Dismiss();
    });
    Listeners.On<Added<CompassTarget>>(self, [this](GameEntity item) {
        if (IsBoosterActive(ConsumableType::Compass)) SetTarget(item);
    });
}

void CompassView::Open() {
    // Set before UpdateVisible, because IsVisible reads it.
    isOpen = true;
    UpdateVisible();
    Place();
    // A shrinking still under way must stop, as its end would clear isOpen and hide the reopened
    // compass.
    appearing.Kill();
    instrument.SetScale(0.4f);
    appearing = The<Tweens>().To<WidgetScale>({WhileLinked, instrument}, {1, 1}, 0.4).Curve(ease::OutBack);
}

void CompassView::Dismiss() {
    // Forgotten at once, so that the next target counts as a first one and the needle swings in
    // again.
    target = {};
    IsPulsing = false;
    appearing.Kill();
    appearing =
        The<Tweens>().To<WidgetScale>({WhileLinked, instrument}, {0, 0}, 0.3).Curve(ease::InBack).OnDone([this] {
            isOpen = false;
            UpdateVisible();
        });
}

// The needle begins almost opposite to its first target, so that it is seen to swing in.
void CompassView::SetTarget(GameEntity item) {
    const bool isFirst = !std::exchange(target, item);
    // With the target at 30 degrees, the needle starts between 180 and 210.
    if (isFirst) needle.SetTurn(AngleToTarget() + static_cast<float>(The<RandomServices>().App.Int(150, 180)));
}

void CompassView::Place() {
    const CompassConfig& config = Config<CompassConfig>();
    // 0 at the zoom for the smallest scale and 1 at the zoom for the largest. Halfway between
    // scales of 0.6 and 1, the compass is drawn at 0.8.
    const float zoomedOut =
        InverseLerp(config.CompassMinScaleCameraZoom, config.CompassMaxScaleCameraZoom, CurrentZoom());
    offsetParent.PlaceAt(OwnCanvas().Size() * BesidePanel(config.CompassViewportPosition));
    visuals.SetScale(Lerp(config.CompassMinScale, config.CompassMaxScale, zoomedOut));
}

// The needle is drawn pointing up.
float CompassView::AngleToTarget() const {
    // An item straight above the compass lies at 90 degrees, which has to give a turn of 0.
    return AngleOf(target.Get<Position3>().Value.XY() - GetCompassWorldPos()) - 90;
}

void CompassView::OnFrame() {
    Place();
    // The item may have lost its flag since the last frame. The needle then rests where it is
    // until SetTarget brings another.
    if (!target || !target.Has<CompassTarget>()) {
        IsPulsing = false;
        return;
    }
    const float seconds = The<Clock>().Delta();
    const Vec2 here = GetCompassWorldPos();
    refreshCountdown -= seconds;
    // The countdown begins at 0, so the first frame with a target already searches.
    if (refreshCountdown < 0) {
        refreshCountdown = RefreshDelay;
        // The old target has just lost its flag, so the needle no longer turns towards it.
        if (TryRefreshingTarget(here, target)) return;
    }
    needle.SetTurn(SmoothAngle(needle.Turn(), AngleToTarget(), needleSpeed, RotationSmoothTime, seconds, MaxSpeed));
    roseRotation.Update(rose, needle, seconds);
    IsPulsing = Distance(here, target.Get<Position3>().Value.XY()) < PulseDistance;
}
