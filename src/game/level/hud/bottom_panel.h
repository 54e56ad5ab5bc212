// Slides the bottom bar out and back in. The camera keeps the map above the bar's visible part.
#pragma once

#include "ecs/subscriptions.h"
#include "engine/canvas/widget.h"
#include "engine/tween/tween.h"

struct RequestChangeBottomPanelActivation;

class BottomPanel {
public:
    explicit BottomPanel(Scope& scope) : scope(scope) {}

    // Only the main HUD's panel may answer requests: it does so from Setup until Release.
    void Setup(Widget widget);
    void Release();

private:
    void Follow(const RequestChangeBottomPanelActivation& request);

    Scope& scope;
    Widget panel;
    Tween sliding;
    Subscriptions heard;
};

void OpenBottomPanel(bool isOpen, float closedAt, bool atOnce = false);
