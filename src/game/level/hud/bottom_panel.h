// Slides the bottom bar out and back in. The camera keeps the map above the bar's visible part.
#pragma once

#include "ecs/subscriptions.h"
#include "engine/canvas/widget.h"
#include "engine/tween/tween.h"

struct RequestChangeBottomPanelActivation;

class BottomPanel {
public:
    explicit BottomPanel(Scope& scope) : scope(scope) {}

    void Setup(Widget widget);

private:
    void Follow(const RequestChangeBottomPanelActivation& request);

    Scope& scope;
    Widget panel;
    Tween sliding;
    Subscriptions heard;
};

void OpenBottomPanel(bool isOpen, float closedAt, bool atOnce = false);
