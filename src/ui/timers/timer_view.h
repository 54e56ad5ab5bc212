// Shows a timer, which may have begun long before and goes on when the view is gone:
//
//     timerView.Show(The<TimerService>().Find("offer"));
#pragma once

#include <memory>

#include "base/tasks/signal.h"
#include "base/text/countdown.h"
#include "ui/views/ui_view.h"

class Timer;

class TimerView : public UiView {
public:
    void Describe(Names& names) override { names("Time", Time); }

    CountdownFormat Format{.Days = {DigitDisplayType::HideAlways}, .Hours = {DigitDisplayType::HideAlways}};

    // Starts it, too, if nobody has.
    void Show(const std::shared_ptr<Timer>& timer, float delay = 0);

private:
    Value<std::string> Time;
    Connection ticks;  // of the timer shown last
};
