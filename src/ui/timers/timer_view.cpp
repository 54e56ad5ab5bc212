#include "ui/timers/timer_view.h"

#include "ui/timers/timers.h"

void TimerView::Show(const std::shared_ptr<Timer>& timer, float delay) {
    const auto write = [this, &timer = *timer] {
        Time = Written(std::chrono::round<TimeSpan>(std::chrono::duration<float>(timer.Seconds())), Format);
    };
    ticks = timer->Ticked.Connect(write);
    timer->Start(delay);
    write();
}
