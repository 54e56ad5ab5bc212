// Displays a timer. The timer is independent of the view and may outlive it:
//
//   timerView.Show(The<TimerService>().Find("offer"));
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

    // Also starts the timer if it has not been started.
    void Show(const std::shared_ptr<Timer>& timer, float delay = 0);

private:
    Value<std::string> Time;
    Connection ticks;  // the connection to the displayed timer
};
