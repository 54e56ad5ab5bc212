// Slides the panel out and back in: the whole bottom bar downwards, or on a landscape screen its tray, which stands
// beside the map, to the left. The camera keeps the map clear of the visible part.
#pragma once

#include "ecs/subscriptions.h"
#include "engine/canvas/widget.h"
#include "engine/tween/tween.h"

struct RequestChangeBottomPanelActivation;

class BottomPanel {
public:
    explicit BottomPanel(Scope& scope) : scope(scope) {}

    // Only the main HUD's panel may answer requests: it does so from Setup until Release. `beside` keeps the room for a
    // tray at the side.
    void Setup(Widget widget, Widget beside);
    void Release();
    void SetTray(Widget widget) { tray = widget; }

private:
    void Follow(const RequestChangeBottomPanelActivation& request);

    Scope& scope;
    Widget panel, room, tray;
    Tween sliding;
    Subscriptions listeners;
};

void OpenBottomPanel(bool isOpen, float closedAt, bool atOnce = false);
float SidePanelRoom();  // the width that the tray takes beside the map; 0 on an upright screen
// Moves a widget from the middle of the screen to that of the visible map, and along when the tray is folded.
void CentreOnMap(Subscriptions& listeners, Widget widget);
