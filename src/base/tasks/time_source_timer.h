// A timer that can be paused and awaited, on a clock of one's choice:
//
//     TimeSourceTimer round{UnscaledTimeSource()};
//     round.Start();
//     co_await round.AwaitReach(30s, map);  // goes on as well when the map ends
//
// ui/timers/timers.h has timers that views display, and that pause while something covers the game.
#pragma once

#include <functional>

#include "base/tasks/task.h"

using TimeSource = std::function<TimeSpan()>;

// The game's time and the real time since the start. They change once per frame and have whole milliseconds.
TimeSource ScaledTimeSource();
TimeSource UnscaledTimeSource();
// The exact time since this call. It also advances within a frame.
TimeSource StopwatchTimeSource();

// A clock with a scale of its own. Its owner advances it once per frame, by whole milliseconds:
//
//     TimeContext slow{Time::Game, 0.5f};
//     TimeSourceTimer round{[&slow] { return slow.Now; }};
struct TimeContext {
    ::Time Follows = ::Time::Game;
    float TimeScale = 0;
    float DeltaTime = 0;  // in seconds
    TimeSpan Now{};

    void Tick();
};

class TimeSourceTimer {
public:
    // Without a source the timer does nothing and has reached every time, so that nobody waits for it.
    explicit TimeSourceTimer(TimeSource source = {}) : source(std::move(source)) {}

    void Start();  // does nothing if it is paused
    void Pause();
    void Resume();
    void Reset();
    void Restart();

    bool IsStarted() const { return isStarted; }
    bool IsPaused() const { return isPaused; }
    TimeSpan Time() const;                 // without the pauses
    bool HasReached(TimeSpan time) const;  // once the time is over, and never before the start

    // These also finish when the scope ends. The timer must live until then.
    auto AwaitReach(TimeSpan time, Scope& until) const {
        return Until([this, time] { return HasReached(time); }, until);
    }
    auto AwaitSpan(TimeSpan span, Scope& until) const { return AwaitReach(Time() + span, until); }

private:
    TimeSource source;
    TimeSpan startTime{}, pausedTime{};
    bool isStarted = false, isPaused = false;
};
