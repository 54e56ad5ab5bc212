#include "game/economy/flights/fly_to_target.h"

#include "base/core/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"

static const Logger logger{"FlyingElements"};

static Vec2 CentreOnCanvasOf(const Widget& widget, const Widget& other) {
    const Canvas &from = widget.Owner()->On(), &to = other.Owner()->On();
    return &from == &to ? widget.Centre() : to.FromScreen(from.ToScreen(widget.Centre()));
}

Vec2 ControlPoint(Vec2 start, Vec2 end, const FlightPath& path) {
    const Vec2 along = end - start, right{along.Y, -along.X};
    return start + along * (path.BezierPercOnLine + path.BezierMultiplier.Y) + right * path.BezierMultiplier.X;
}

void FlyTransformToTarget(Scope& scope, Widget flying, Widget target, FlightPath path) {
    const float delay = path.Delay;
    const auto start = [&scope, flying, target, path = std::move(path)] {
        if (path.OnStart) path.OnStart();
        if (!flying || !target) return;
        const Vec2 from = flying.Shift(), to = from + CentreOnCanvasOf(target, flying) - flying.Centre();
        Tweens& tweens = The<Tweens>();
        tweens.To<WidgetScale>({scope, flying}, path.FinalScale, path.MoveDuration);
        const Tween move =
            tweens.Bezier<WidgetShift>({scope, flying}, from, ControlPoint(from, to, path), to, path.MoveDuration)
                .Curve(path.MoveEase);
        if (path.OnComplete) move.OnDone(path.OnComplete);
    };
    The<Tweens>().After(scope, delay, start).On(Time::Real);
}

void FlyTransformToUiElementId(Scope& scope, Widget flying, std::string_view uiElementId, FlightPath path) {
    const Widget target = The<Interface>().WithId(uiElementId);
    if (!target) return logger.Error("Can't find Transform for UiElementId: {}", uiElementId);
    FlyTransformToTarget(scope, flying, target, std::move(path));
}
