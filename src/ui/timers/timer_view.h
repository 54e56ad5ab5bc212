// Displays a timer. The timer is independent of the view and may outlive it:
//
//   timerView.Show(The<TimerService>().Find("offer"));
//
// A template can also describe its timer in its first line. TimerType is Countdown (the default) or Stopwatch:
//
//   label OfferClock {Time} Class="TimerView" SelfSetupOnEnable=yes TimerId=offer DurationInSeconds=90 DelayInSeconds=1
#pragma once

#include <memory>
#include <optional>

#include "base/tasks/signal.h"
#include "ui/texts/durations.h"
#include "ui/views/ui_view.h"

class Timer;

class TimerView : public UiView {
public:
    void Describe(Names& names) override { names("Time", Time); }
    void OnEnabled() override;

    CountdownFormat Format{.Days = {DigitDisplayType::HideAlways}, .Hours = {DigitDisplayType::HideAlways}};

    // Also starts the timer if it has not been started.
    void Show(const std::shared_ptr<Timer>& timer, float delay = 0);

    // Shows the timer that the template names, and makes it first if there is none.
    void Setup(float startWithDelay = 0, std::optional<float> customDurationInSeconds = {});

private:
    std::string_view Attribute(std::string_view name) const;  // from the first line of its template
    float SecondsOf(std::string_view attribute) const;

    Value<std::string> Time;
    Connection ticks;  // the connection to the displayed timer
};
