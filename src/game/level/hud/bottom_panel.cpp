/*
 * Turns requests to open or close the bottom panel into a slide and publishes how far it is open
 * as BottomPanelOpenFactor. Follow writes that factor on each step of the slide. SidePanelRoom
 * multiplies it by the side panel's width, and both the spacer beside the map and the widgets
 * given to CentreOnMap take their place from the result.
 */
#include "game/level/hud/bottom_panel.h"

#include "engine/canvas/interface.h"
#include "game/level/hud/hud_records.h"
#include "game/map/camera/camera_records.h"

void OpenBottomPanel(bool isOpen, float closedAt, bool atOnce) {
    Game().Replace(RequestChangeBottomPanelActivation{isOpen, atOnce, closedAt});
}

// A panel 300 wide that is half open takes 150. Without a SidePanelWidth the factor is not read at
// all, so it need not exist then.
float SidePanelRoom() {
    const GameContext& game = Game();
    const SidePanelWidth* width = game.Find<SidePanelWidth>();
    return width ? width->Value * game.Get<BottomPanelOpenFactor>().Value : 0;
}

void CentreOnMap(Subscriptions& listeners, Widget widget) {
    // The visible map reaches from the tray's edge to the far side of the screen, so its middle
    // lies half the room further right: 150 for a room of 300.
    const auto centre = [widget] { widget.SetShift({SidePanelRoom() / 2, widget.Shift().Y}); };
    listeners.On<Added<SidePanelWidth>>(Game(), centre);
    listeners.On<Added<BottomPanelOpenFactor>>(Game(), centre);
    // The listeners only hear later changes, so the widget is placed once by hand.
    centre();
}

void BottomPanel::Setup(Widget widget, Widget beside) {
    // A second Setup must not leave the old listeners and slide working on the new widgets.
    Release();
    panel = widget;
    room = beside;
    panel.SetShift({});
    GameContext& game = Game();
    game.Set<BottomPanelActive>(true);
    game.Replace(BottomPanelOpenFactor{1});
    listeners.On<Added<RequestChangeBottomPanelActivation>>(
        game, [this](const RequestChangeBottomPanelActivation& request) { Follow(request); });
    listeners.On<Added<SidePanelWidth>>(game, [this] { room.SetSize({SidePanelRoom(), -1}); });
}

void BottomPanel::Release() {
    listeners.End();
    sliding.Kill();
}

void BottomPanel::Follow(const RequestChangeBottomPanelActivation& request) {
    constexpr double SlideSeconds = 0.4;
    constexpr float TrayShadow = 60;  // falls on the map beside it
    GameContext& game = Game();
    // A new map opens it whatever it was doing.
    if (sliding.IsActive() && !request.IsImmediately) return;
    sliding.Kill();
    game.Set<BottomPanelActive>(request.IsActive);

    // Read anew for each request, as the screen may have been turned. The widget that does not
    // slide this time goes back to its resting place.
    const bool isAtSide = The<Interface>().IsLandscape();
    (isAtSide ? panel : tray).SetShift({});
    const Widget moved = isAtSide ? tray : panel;
    // A tray 300 wide goes to -360, which takes its shadow off the map too.
    const Vec2 closed = isAtSide ? Vec2{-tray.Bounds().Width() - TrayShadow, 0} : Vec2{0, request.Offset};
    const float openFrom = game.Get<BottomPanelOpenFactor>().Value, openTo = request.IsActive ? 1 : 0;
    const Vec2 from = moved.Shift(), to = request.IsActive ? Vec2{} : closed;
    const auto show = [this, isAtSide, moved, from, to, openFrom, openTo](float way) {
        moved.SetShift(Lerp(from, to, ease::OutQuad(way)));
        // The buttons beside a tray at the side move with its edge.
        const float open = Lerp(openFrom, openTo, isAtSide ? ease::OutQuad(way) : ease::OutBack(way));
        // OutBack runs past its end before it settles, so the factor is held between 0 and 1. It
        // is stored before the next line because SidePanelRoom reads it.
        Game().Replace(BottomPanelOpenFactor{std::clamp(open, 0.0f, 1.0f)});
        room.SetSize({SidePanelRoom(), -1});
    };
    if (request.IsImmediately) return show(1);
    // The curve is linear because show applies its own easing to the way.
    sliding = The<Tweens>().Each(scope, 0.0f, 1.0f, SlideSeconds, show).Curve(ease::Linear).On(Time::Real);
}
