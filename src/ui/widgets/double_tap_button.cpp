/*
 * Starts a real-time wait at a tap and raises OnSingle when it runs out, unless another tap stops
 * it and raises OnDouble.
 */
#include "ui/widgets/double_tap_button.h"

#include "base/core/the.h"

UIDoubleTapButton::UIDoubleTapButton(Widget button, double maxInterval) : MaxInterval(maxInterval), button(button) {
    button.Clicked().Connect(life, [this](const Act&) { Tapped(); });
}

void UIDoubleTapButton::Tapped() {
    if (waiting.IsActive()) {
        waiting.Kill();
        return OnDouble.Raise();
    }
    waiting = The<Tweens>().After(life, MaxInterval, [this] { OnSingle.Raise(); }).On(Time::Real);
}
