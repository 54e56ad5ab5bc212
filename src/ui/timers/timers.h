// Timers that count in game time and stand still while something lies over the game:
//
//     const auto round = The<TimerService>().Make<CountdownTimer>(map, "round", 30);
//     round->Completed.Connect(Life, [this] { ... });
//     round->Start();
//
// A timer ends with the scope it is made in, or by round->Life.End(). Who hears it may do anything to it.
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

    // What it waits for.
    bool IsPausedDuringModalUi = true, IsPausedDuringAppPause = true, IsPausedDuringAds = true;
    std::function<bool()> MayTick;  // a condition of its own

    void Start(float delay = 0);  // a paused one goes on at once
    void Stop();
    void Restart(float delay = 0) { Stop(), Start(delay); }
    void Pause();
    void Resume();

    TimerState State() const { return state; }
    float Seconds() const { return seconds; }  // passed, or left of a countdown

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
    void Count(float passed) override { seconds += passed, Ticked.Raise(); }
};

class CountdownTimer : public Timer {
public:
    static constexpr int Endless = -1;

    CountdownTimer(Scope& scope, float duration, int loops = 1) : CountdownTimer(scope, duration, duration, loops) {
        seconds = duration;  // which a view may show before it starts
    }
    // Each loop lasts as long as chance will have it.
    CountdownTimer(Scope& scope, float least, float most, int loops)
        : Timer(scope), Least(least), Most(most), Loops(loops) {}

    Signal<> LoopCompleted, Completed;  // after the last loop only Completed

    float Least, Most;  // seconds; from the next loop on
    int Loops;          // from the next start on

    float CountdownPercent() const { return Ratio(seconds, duration); }  // left of this loop, 1 to 0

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

    // An older one of the same id ends. An empty id is nobody's.
    template <class T, class... Args>
    std::shared_ptr<T> Make(Scope& scope, std::string id, Args... args) {
        auto timer = std::make_shared<T>(scope, args...);
        Add(std::move(id), timer);
        return timer;
    }
    std::shared_ptr<Timer> Find(std::string_view id) const;  // null where there is none

    Scope Life{"timers"};  // for those that nobody ends

private:
    void Add(std::string id, std::shared_ptr<Timer> timer);
    Task<> Run(Scope&);

    Signal<float> frame;
    std::map<std::string, std::weak_ptr<Timer>, std::less<>> named;
};
