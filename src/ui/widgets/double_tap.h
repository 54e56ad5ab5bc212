// Tells a double tap from a single one, which is therefore known only a moment later:
//
//     DoubleTap taps{(*this)["Pickup"], 0.3f};
//     taps.OnDouble.Connect(Life, [this] { Dismiss(); });
#pragma once

#include "base/tasks/signal.h"
#include "engine/canvas/widget.h"
#include "engine/tween/tween.h"

class DoubleTap {
public:
    explicit DoubleTap(Widget button, double maxInterval = 0);  // seconds; 0: each tap is a single one

    double MaxInterval;
    Signal<> OnSingle, OnDouble;

private:
    void Tapped();

    const Widget button;
    Scope life{"double tap"};
    Tween waiting;
};
