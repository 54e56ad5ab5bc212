#include "game/level/hud/bottom_panel.h"

#include "game/level/hud/hud_records.h"
#include "game/map/camera/camera_records.h"

void OpenBottomPanel(bool isOpen, float closedAt, bool atOnce) {
    The<GameContext>().Replace(RequestChangeBottomPanelActivation{isOpen, atOnce, closedAt});
}

void BottomPanel::Setup(Widget widget) {
    Release();
    panel = widget;
    panel.SetShift({});
    GameContext& game = The<GameContext>();
    game.Set<BottomPanelActive>(true);
    game.Replace(BottomPanelOpenFactor{1});
    heard.On<Added<RequestChangeBottomPanelActivation>>(
        game, [this](const RequestChangeBottomPanelActivation& request) { Follow(request); });
}

void BottomPanel::Release() {
    heard.End();
    sliding.Kill();
}

void BottomPanel::Follow(const RequestChangeBottomPanelActivation& request) {
    constexpr double SlideSeconds = 0.4;
    GameContext& game = The<GameContext>();
    // A new map opens it whatever it was doing.
    if (sliding.IsActive() && !request.IsImmediately) return;
    sliding.Kill();
    game.Set<BottomPanelActive>(request.IsActive);

    const float openFrom = game.Get<BottomPanelOpenFactor>().Value, openTo = request.IsActive ? 1 : 0;
    const float from = panel.Shift().Y, to = request.IsActive ? 0 : request.Offset;
    const auto show = [this, from, to, openFrom, openTo](float way) {
        panel.SetShift({0, Lerp(from, to, ease::OutQuad(way))});
        const float open = Lerp(openFrom, openTo, ease::OutBack(way));
        The<GameContext>().Replace(BottomPanelOpenFactor{std::clamp(open, 0.0f, 1.0f)});
    };
    if (request.IsImmediately) return show(1);
    sliding = The<Tweens>().Each(scope, 0.0f, 1.0f, SlideSeconds, show).Curve(ease::Linear).On(Time::Real);
}
