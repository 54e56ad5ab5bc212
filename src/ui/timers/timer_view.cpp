/*
 * Connects a view to a timer and writes the timer's seconds into Time at each tick. Setup finds or
 * makes the timer from the template's attributes, then hands it to Show, which starts it and
 * writes the first text.
 */
#include "ui/timers/timer_view.h"

#include "base/core/error.h"
#include "base/core/the.h"
#include "base/text/text.h"
#include "engine/canvas/interface.h"
#include "ui/timers/timers.h"

void TimerView::Show(const std::shared_ptr<Timer>& timer, float delay) {
    // Captures a reference to the timer, not the shared pointer, so the view does not keep the
    // timer alive.
    const auto write = [this, &timer = *timer] {
        Time = DurationText(std::chrono::round<TimeSpan>(std::chrono::duration<float>(timer.Seconds())), Format);
    };
    ticks = timer->Ticked.Connect(write);
    timer->Start(delay);
    // Writes at once, because Ticked is raised only when time is counted and a delayed timer would
    // show nothing until then.
    write();
}

void TimerView::OnEnabled() {
    // The content check shows templates without a running game.
    if (Attribute("SelfSetupOnEnable") == "yes" && Maybe<TimerService>()) Setup(SecondsOf("DelayInSeconds"));
}

void TimerView::Setup(float startWithDelay, std::optional<float> customDurationInSeconds) {
    TimerService& timers = The<TimerService>();
    const std::string id(Attribute("TimerId"));
    const std::string_view type = Attribute("TimerType");
    // A timer that already has this id wins: the template's type and duration are then not read.
    // An empty id is never registered, so it leads to a new timer.
    if (const std::shared_ptr<Timer> known = timers.Find(id)) return Show(known, startWithDelay);
    if (type == "Stopwatch") return Show(timers.Make<StopwatchTimer>(timers.Life, id), startWithDelay);
    if (!type.empty() && type != "Countdown") Fail("{}: '{}' is no TimerType", TemplateName(), type);
    const float duration = customDurationInSeconds.value_or(SecondsOf("DurationInSeconds"));
    Show(timers.Make<CountdownTimer>(timers.Life, id, duration), startWithDelay);
}

std::string_view TimerView::Attribute(std::string_view name) const {
    return The<Interface>().Attribute(TemplateName(), name);
}

float TimerView::SecondsOf(std::string_view attribute) const {
    const std::string_view text = Attribute(attribute);
    float seconds = 0;
    if (!text.empty() && !FromText(text, seconds)) Fail("{}: {} '{}' is no number", TemplateName(), attribute, text);
    return seconds;
}
