// Timers that count game time and pause while a screen, popup or ad covers the game:
//
//   const auto round = The<TimerService>().Make<CountdownTimer>(map, "round", 30);
//   round->Completed.Connect(Life, [this] { ... });
//   round->Start();
//
// A timer ends with its scope, or by round->Life.End(). Listeners may safely stop, restart or end it.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "base/math/numbers.h"
#include "base/tasks/signal.h"
#include "base/tasks/task.h"

enum class TimerState { Stopped, StartingDelayed, Started, Paused };

class Timer {
public:
    explicit Timer(Scope& scope) : Life("timer", scope) {}
    virtual ~Timer() = default;

    Signal<> Started, Ticked, Paused, Resumed, Stopped;

    // The timer does not tick while a screen or popup is open, while AppPausedService::IsAway, and during ads.
    bool IsPausedDuringModalUi = true, IsPausedDuringAppPause = true, IsPausedDuringAds = true;
    std::function<bool()> MayTick;  // an optional extra condition

    void Start(float delay = 0);  // resumes a paused timer without the delay
    void Stop();
    void Restart(float delay = 0) {
        Stop();
        Start(delay);
    }
    void Pause();
    void Resume();

    TimerState State() const { return state; }
    float Seconds() const { return seconds; }  // elapsed, or remaining for a countdown

    Scope Life;

protected:
    virtual void Begin() = 0;
    virtual void Count(float passed) = 0;

    float seconds = 0;
    int starts = 0;

private:
    friend class TimerService;
    bool CanTick() const;
    void Tick(float passed);

    TimerState state = TimerState::Stopped;
    float delay = 0;
};

class StopwatchTimer : public Timer {
public:
    using Timer::Timer;

private:
    void Begin() override { seconds = 0; }
    void Count(float passed) override {
        seconds += passed;
        Ticked.Raise();
    }
};

class CountdownTimer : public Timer {
public:
    static constexpr int Endless = -1;  // 0 loops mean the same

    CountdownTimer(Scope& scope, float duration, int loops = 1) : CountdownTimer(scope, duration, duration, loops) {
        seconds = duration;  // a view may display it before the timer starts
    }
    // Each loop lasts a random time between `least` and `most` seconds.
    CountdownTimer(Scope& scope, float least, float most, int loops)
        : Timer(scope), Least(least), Most(most), Loops(loops) {}

    Signal<> LoopCompleted, Completed;  // the last loop raises only Completed

    float Least, Most;  // in seconds; a change applies from the next loop
    int Loops;          // a change applies from the next start

    float CountdownPercent() const { return Ratio(seconds, duration); }  // the remaining part of this loop, 1 to 0

private:
    void Begin() override;
    void Count(float passed) override;
    void BeginLoop();

    float duration = 0;
    int loopsLeft = 0;
};

class TimerService {
public:
    TimerService() { Run(Life).Forget(); }

    // Ends any older timer with the same id. An empty id makes an anonymous timer.
    template <class T, class... Args>
    std::shared_ptr<T> Make(Scope& scope, std::string id, Args... args) {
        auto timer = std::make_shared<T>(scope, args...);
        Add(std::move(id), timer);
        return timer;
    }
    std::shared_ptr<Timer> Find(std::string_view id) const;  // null for an unknown id

    Scope Life{"timers"};  // a scope for timers that have no other owner

private:
    void Add(std::string id, std::shared_ptr<Timer> timer);
    Task<> Run(Scope&);

    Signal<float> frame;
    std::map<std::string, std::weak_ptr<Timer>, std::less<>> named;
};
