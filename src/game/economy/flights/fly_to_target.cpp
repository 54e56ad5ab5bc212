#include "game/economy/flights/fly_to_target.h"

#include "base/core/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/scene/camera.h"
#include "game/map/camera/camera_service.h"

static const Logger logger{"FlyingElements"};

Vec2 ControlPoint(Vec2 start, Vec2 end, const FlightPath& path) {
    const Vec2 along = end - start, right{along.Y, -along.X};
    return start + along * (path.BezierPercOnLine + path.BezierMultiplier.Y) + right * path.BezierMultiplier.X;
}

void FlyTransformToTarget(Scope& scope, Widget flying, Widget target, FlightPath path) {
    const float delay = path.Delay;
    const auto start = [&scope, flying, target, path = std::move(path)] {
        if (path.OnStart) path.OnStart();
        if (!flying || !target) return;
        const Vec2 from = flying.Shift(), to = flying.ShiftTo(flying.Owner()->OwnCanvas().BoundsOf(target).Centre());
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
    const Widget target = The<Interface>().FindById(uiElementId);
    if (!target) return logger.Error("Can't find Transform for UiElementId: {}", uiElementId);
    FlyTransformToTarget(scope, flying, target, std::move(path));
}

void FlyTransformToUiElementId(Scope& scope, Object& flying, std::string_view uiElementId, FlightPath path) {
    const Widget target = The<Interface>().FindById(uiElementId);
    if (!target) return logger.Error("Can't find Transform for UiElementId: {}", uiElementId);
    const float delay = path.Delay;
    const auto start = [&scope, thing = flying.Ref(), target, path = std::move(path)] {
        if (path.OnStart) path.OnStart();
        if (!thing || !target) return;
        const Vec2 from = MapCamera().ToScreen(thing->WorldPosition().XY());
        const Vec2 to = target.Owner()->OwnCanvas().ToScreen(target.Centre()), control = ControlPoint(from, to, path);
        const Vec2 size = thing->LocalScale().XY() / CurrentZoom();
        const Vec2 finalSize{size.X * path.FinalScale.X, size.Y * path.FinalScale.Y};
        const auto place = [=](float way) {
            if (!thing) return;
            thing->SetWorldPosition(MapCamera().ToWorld(Lerp(Lerp(from, control, way), Lerp(control, to, way), way)));
            thing->SetLocalScale(Vec3(Lerp(size, finalSize, way) * CurrentZoom(), 1));
        };
        const Tween move = The<Tweens>().Each(scope, 0.0f, 1.0f, path.MoveDuration, place).Curve(path.MoveEase);
        if (path.OnComplete) move.OnDone(path.OnComplete);
    };
    The<Tweens>().After(scope, delay, start).On(Time::Real);
}
