/*
 * Runs endless motions on a widget and brings it back to rest when they stop. Toggle holds the
 * common rules, while each class supplies one round in Start and the way back in End. Both work
 * through running, which Toggle kills first so that an old tween does not pull at the widget along
 * with the new one.
 */
#include "ui/widgets/ui_animation.h"

#include "base/the.h"

static constexpr Vec2 Whole{1, 1};

void UiAnimation::Toggle(bool active) {
    if (isActive == active || !moved) return;
    // Set even when the motion is force-disabled, so after lifting that flag a Stop is needed
    // before Play has an effect.
    isActive = active;
    running.Kill();
    if (active && !isForceDisabled) {
        running = Start().Loops(Tween::Endless);
    } else {
        End();
        if (!moved.IsSeen()) running.Complete();  // nobody would see how it comes to rest
    }
}

Tween UiGlint::Start() {
    Tweens& tweens = The<Tweens>();
    // Captures a copy of the widget, so the tween does not reach back into this object.
    const auto shine = [widget = moved](float way) { widget.SetShine(way); };
    return tweens.Sequence(*LifeOf(moved))
        .Interval(0.9)
        .Append(tweens.Each(*LifeOf(moved), 0.0f, 1.0f, 0.5, shine).Curve(ease::Linear));
}

Tween UiNotification::Start() {
    constexpr Vec2 Up{0, 30};
    Tweens& tweens = The<Tweens>();
    // An earlier round may have been killed halfway, so each start goes back to rest first. One
    // round lasts 0.3 + 0.6 + 0.3 = 1.2 seconds.
    moved.SetShift({});
    moved.SetTurn(0);
    moved.Show();
    Tween hop = tweens.Sequence(*LifeOf(moved)).Append(tweens.To<WidgetShift>(moved, Up, 0.3));
    for (const auto& [degrees, seconds] : {std::pair{10.0f, 0.1}, {-10.0f, 0.2}, {10.0f, 0.2}, {0.0f, 0.1}}) {
        hop.Append(tweens.To<WidgetTurn>(moved, degrees, seconds));
    }
    return hop.Append(tweens.To<WidgetShift>(moved, {}, 0.3));
}

Tween UiPulse::Start() {
    Tweens& tweens = The<Tweens>();
    moved.SetScale(Whole);
    return tweens.Sequence(*LifeOf(moved))
        .Interval(0.07)
        .Append(tweens.To<WidgetScale>(moved, Whole * 0.95f, 0.3).Curve(ease::InOutSine))
        .Interval(0.1)
        .Append(tweens.To<WidgetScale>(moved, Whole, 0.6).Curve(ease::InOutSine));
}

void UiPulse::End() { running = The<Tweens>().To<WidgetScale>(moved, Whole, 0.6).Curve(ease::InOutSine); }

Tween UiScaleBounce::Start() {
    moved.SetScale(Whole);
    const auto to = [&](float scale) {
        return The<Tweens>().To<WidgetScale>(moved, Whole * scale, seconds).Curve(ease::InOutSine);
    };
    return The<Tweens>().Sequence(*LifeOf(moved)).Append(to(scaleMultiplier)).Append(to(1));
}

void UiScaleBounce::End() { running = The<Tweens>().To<WidgetScale>(moved, Whole, seconds).Curve(ease::InOutSine); }
