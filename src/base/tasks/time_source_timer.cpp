/*
 * Supplies time sources in whole milliseconds and a timer that stores only a start time and, while
 * paused, the time reached so far.
 */
#include "base/tasks/time_source_timer.h"

#include <cmath>

static TimeSpan InMilliseconds(double seconds) { return std::chrono::milliseconds(std::llround(seconds * 1000)); }

TimeSource ScaledTimeSource() {
    return [] { return InMilliseconds(The<Clock>().Time()); };
}

TimeSource UnscaledTimeSource() {
    return [] { return InMilliseconds(The<Clock>().UnscaledTime()); };
}

TimeSource StopwatchTimeSource() {
    using Stopwatch = std::chrono::steady_clock;
    return [start = Stopwatch::now()] { return std::chrono::duration_cast<TimeSpan>(Stopwatch::now() - start); };
}

void TimeContext::Tick() {
    const Clock& clock = The<Clock>();
    DeltaTime = TimeScale * (Follows == ::Time::Game ? clock.Delta() : clock.UnscaledDelta());
    // Each step is rounded by itself: 1/60 s adds 17 ms.
    Now += InMilliseconds(DeltaTime);
}

void TimeSourceTimer::Start() {
    if (isStarted || !source) return;
    isStarted = true;
    startTime = source();
}

void TimeSourceTimer::Pause() {
    if (!isStarted || isPaused) return;
    // Must be read before isPaused is set, because Time() then returns pausedTime itself.
    pausedTime = Time();
    isPaused = true;
}

void TimeSourceTimer::Resume() {
    if (!isPaused) return;
    isPaused = false;
    // Moves the start forward by the pause: paused at 4 s and resumed at source time 20 s, it
    // becomes 16 s.
    startTime = source() - pausedTime;
}

void TimeSourceTimer::Reset() { isStarted = isPaused = false; }

void TimeSourceTimer::Restart() {
    Reset();
    Start();
}

TimeSpan TimeSourceTimer::Time() const {
    if (!isStarted) return {};
    return isPaused ? pausedTime : source() - startTime;
}

bool TimeSourceTimer::HasReached(TimeSpan time) const { return !source || (isStarted && Time() > time); }
