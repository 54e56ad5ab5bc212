/*
 * Holds back a first tap for MaxInterval: a second one in that time raises OnDouble instead,
 * otherwise OnSingle follows.
 */
#include "ui/widgets/double_tap.h"

#include "base/core/the.h"

DoubleTap::DoubleTap(Widget button, double maxInterval) : MaxInterval(maxInterval), button(button) {
    button.Clicked().Connect(life, [this](const Act&) { Tapped(); });
}

void DoubleTap::Tapped() {
    if (waiting.IsActive()) {
        waiting.Kill();
        return OnDouble.Raise();
    }
    waiting = The<Tweens>().After(life, MaxInterval, [this] { OnSingle.Raise(); }).On(Time::Real);
}
