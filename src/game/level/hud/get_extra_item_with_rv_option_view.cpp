#include "game/level/hud/get_extra_item_with_rv_option_view.h"

#include "base/core/clock.h"
#include "engine/tween/tween.h"
#include "game/economy/inventory/inventory.h"
#include "game/level/hud/flying_elements.h"
#include "game/model/products/consumable_data.h"

namespace {

constexpr double UntilSeen = 3, SlideSeconds = 0.4;
constexpr float Outside = 400, HurryAt[] = {6, 2};

}  // namespace

void GetExtraItemWithRVOptionView::Describe(Names& names) {
    names("Picture", Picture)("Multiplier", Multiplier)("Share", Share)("IsOffered", IsOffered);
    names("Watch", &GetExtraItemWithRVOptionView::Watch);
}

void GetExtraItemWithRVOptionView::Offer(const ConsumableData& offered, int multiplier, float seconds,
                                         AdCallParameters video, std::string target) {
    if (multiplier < 2) return;
    item = &offered;
    total = left = seconds;
    where = std::move(video);
    targetId = std::move(target);
    Picture = offered.Icon.Key;
    Multiplier = multiplier;
    Share = 1;
    IsOffered = true;
    waiting.Reopen(WhileLinked);
    Root().SetShift({Outside, 0});
    The<Tweens>()
        .To<WidgetShift>({waiting, Root()}, {}, SlideSeconds)
        .Delay(UntilSeen)
        .Curve(ease::InQuad)
        .On(Time::Real);
    CountDown(waiting, UntilSeen + SlideSeconds).Forget();
}

Task<> GetExtraItemWithRVOptionView::CountDown(Scope&, double delay) {
    co_await Seconds(delay, Time::Real);
    Wiggle();
    while (left > 0) {
        co_await NextFrame();
        const float before = std::exchange(left, left - The<Clock>().Delta());
        Share = std::max(left / total, 0.0f);
        for (const float hurry : HurryAt) {
            if (before >= hurry && left < hurry) Wiggle();
        }
    }
    IsOffered = false;
}

void GetExtraItemWithRVOptionView::Wiggle() {
    The<Tweens>().Punch<WidgetScale>({waiting, Root()}, {0.15f, 0.15f}, 0.75, 6).On(Time::Real);
}

// The countdown pauses during the video and resumes if no reward was earned.
void GetExtraItemWithRVOptionView::Watch() {
    if (waiting.HasEnded()) return;  // it is being watched
    waiting.End();
    Root().SetShift({});
    Root().SetScale(1);  // it may have been on its way in
    WatchForMore(WhileLinked).Forget();
}

Task<> GetExtraItemWithRVOptionView::WatchForMore(Scope& scope) {
    if (!co_await The<AdService>().ShowRewardedVideo(scope, where)) {
        waiting.Reopen(WhileLinked);
        CountDown(waiting, 0).Forget();
        co_return;
    }
    AddConsumable(item->Type, Multiplier - 1, where.AdLocation);
    FlyingElementInfo flight = FlyingConsumable(*item);
    flight.StartPosition = Root().Centre();
    flight.Delay = 1;  // the player comes back from the video
    IsOffered = false;
    flight.TargetElementId = targetId;
    flight.CustomBezierMultiplier = Vec2{-0.25f, 0};
    SpawnFlyingConsumable(*item, std::move(flight));
}
