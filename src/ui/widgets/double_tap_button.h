// Distinguishes a double tap from a single one. A single tap is therefore reported after a short delay:
//
//   UIDoubleTapButton taps{(*this)["Pickup"], 0.3f};
//   taps.OnDouble.Connect(Life, [this] { Dismiss(); });
#pragma once

#include "base/tasks/signal.h"
#include "engine/canvas/widget.h"
#include "engine/tween/tween.h"

class UIDoubleTapButton {
public:
    explicit UIDoubleTapButton(Widget button, double maxInterval = 0);  // in seconds; 0 disables double taps

    double MaxInterval;
    Signal<> OnSingle, OnDouble;

private:
    void Tapped();

    const Widget button;
    Scope life{"double tap"};
    Tween waiting;
};
