// Work that waits: a function that returns a Task may co_await, and goes on when what it waits for has come.
//
//     Task<> MapCompletion::Celebrate(Scope& map) {
//         co_await PlayVictory(map);
//         co_await Seconds(config.PopupDelay);
//         ui.Open("MapCompletePopup");  // never in a map that was left
//     }
//     Celebrate(map).Forget();
//
// It runs at once until its first real wait, and belongs to the first Scope& among its parameters, else to the Life of
// its object. When that scope ends, the task ends where it waits: its locals release what they hold and no further line
// runs. A task that ends its own scope runs on to its next co_await. Whoever waits for a task that was ended goes on
// with T{}, so the first value of T must mean "nothing came".
//
// A failure goes to whoever waits for the task; when nobody does it becomes one line in the log.
//
// Two traps:
//   - a lambda's captures are gone after its first wait: use a function with parameters;
//   - parameters taken by reference (also string_view) may be gone as well: take values, or pointers to what lives as
//     long as the scope.
#pragma once

#include "base/core/clock.h"
#include "base/core/the.h"
#include "base/tasks/scope.h"
#include "base/tasks/task_promise.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

class MainThread;

enum class Time : std::uint8_t {
    Game,  // stands still while the clock's scale is 0
    Real,
};

template <class T>
class [[nodiscard]] Task {
public:
    using promise_type = task::Promise<T>;

    Task() = default;  // nothing to wait for
    explicit Task(task::StateUser state) : state(std::move(state)) {}

    bool IsRunning() const { return state && state->Status() == TaskStatus::Running; }
    // Running, Succeeded, Failed or Cancelled: its scope has ended.
    TaskStatus Status() const { return state ? state->Status() : TaskStatus::Cancelled; }

    // Nobody waits for it; should it fail, the log has the line.
    void Forget() const {}

private:
    friend task::PromiseBase;
    friend task::StateUser StateOf(const Task& task) { return task.state; }
    task::StateUser state;
};

// A question that somebody else will answer: the first answer wins.
//
//     Answer<Reply> reply{Life};                            // in a popup; ends with it
//     void YesClicked() { reply.Give(Reply::Yes); }
//     Task<Reply> Asked() const { return reply.Asked(); }  // the caller does co_await popup->Asked()
//
// When it ends without an answer, those who wait go on with T{}.
template <class T = void>
class Answer final : Bound {
public:
    Answer() = default;
    explicit Answer(Scope& scope) {
        if (!BindTo(scope)) ScopeEnded();
    }
    ~Answer() {
        Unbind();
        ScopeEnded();
    }

    // False when there was an answer already, or its scope has ended.
    bool Give(task::ValueOf<T> value)
        requires(!std::is_void_v<T>)
    {
        if (IsGiven()) return false;
        static_cast<task::ValueState<T>*>(state.Get())->Value = std::move(value);
        state->Finish(TaskStatus::Succeeded);
        return true;
    }
    bool Give()
        requires std::is_void_v<T>
    {
        if (IsGiven()) return false;
        state->Finish(TaskStatus::Succeeded);
        return true;
    }
    bool IsGiven() const { return state->Status() != TaskStatus::Running; }
    Task<T> Asked() const { return Task<T>(state); }

private:
    void ScopeEnded() override { state->Finish(TaskStatus::Cancelled); }
    task::StateUser state{new task::ValueState<T>};
};

// Waits. A task goes on in the task turn of a frame, after the game's systems and the objects' frame callbacks. Where a
// scope is given, its end ends the wait too, and the task goes on.

// The next turn: that of this frame, unless it has begun.
inline task::Wait Turn() { return {task::WaitFor::Turn, 1}; }
// One turn more than n: called before this frame's turn, it goes on n frames later.
inline task::Wait Frames(int n) { return {task::WaitFor::Turn, n > 0 ? n + 1.0 : 1.0}; }
// The turn of the next frame, never of this one: for what acts once in each frame.
inline task::Wait NextFrame() { return {task::WaitFor::Frame, 1}; }
// After this frame was drawn.
inline task::Wait EndOfFrame() { return {task::WaitFor::FrameEnd}; }

inline task::Wait Seconds(double seconds, Time time = Time::Game) {
    return {time == Time::Real ? task::WaitFor::RealTime : task::WaitFor::GameTime, seconds};
}
inline task::Wait Seconds(double seconds, Time time, Scope& until) {
    task::Wait wait = Seconds(seconds, time);
    wait.Until = &until;
    return wait;
}
inline task::Wait Seconds(double seconds, Scope& until) { return Seconds(seconds, Time::Game, until); }

// Tested at once and then in every turn.
template <std::predicate F>
task::ConditionWait<F> Until(F holds) {
    return {std::move(holds), nullptr};
}
template <std::predicate F>
task::ConditionWait<F> Until(F holds, Scope& until) {
    return {std::move(holds), &until};
}
inline task::Wait EndOf(Scope& scope) { return {task::WaitFor::ScopeEnd, 0, &scope}; }

namespace task {
Task<int> AnyOf(Scope& scope, std::vector<StateUser> tasks);
Task<> AllOf(Scope& scope, std::vector<StateUser> tasks);
}  // namespace task

// Gives the index of the one that finished first, however it did. The others go on: for a race, start all in a scope of
// their own and end that.
template <class... T>
Task<int> AnyOf(Scope& scope, const Task<T>&... tasks) {
    return task::AnyOf(scope, {StateOf(tasks)...});
}

// Waits for all, then fails with the first failure in the order given.
template <class... T>
Task<> AllOf(Scope& scope, const Task<T>&... tasks) {
    return task::AllOf(scope, {StateOf(tasks)...});
}
Task<> AllOf(Scope& scope, const std::vector<Task<>>& tasks);

// Runs it after so many real seconds, counted in whole milliseconds; at once when that is none.
void Later(Scope& scope, double seconds, std::function<void()> run);

// Lets tasks go on. The frame function calls it.
class Tasks {
public:
    explicit Tasks(const Clock& clock);
    ~Tasks();
    Tasks(const Tasks&) = delete;
    Tasks& operator=(const Tasks&) = delete;

    // All that waited when the turn began and is due, in the order in which they began to wait. Whoever waited for what
    // finishes now follows at once; everything else that starts to wait now is for the next turn.
    void RunTurn();
    void RunEndOfFrame();
    // What others added to The<MainThread>(); see base/tasks/main_thread.h.
    void RunMainThreadActions();

private:
    friend task::PromiseBase;
    friend task::State;

    void Run(RingLink& queue);
    void GoOn(task::PromiseBase& promise);
    void Wake(task::PromiseBase& promise);
    void Enter(task::PromiseBase& promise);
    void Leave(task::PromiseBase& promise);
    void Destroy(task::PromiseBase& promise);
    void DestroyEnded();
    double Now(task::WaitFor what) const;

    const Clock& clock;
    const std::unique_ptr<MainThread> mainThread;
    const Provide<MainThread> mainThreadHere{*mainThread};
    double turn = 0;
    std::uint64_t started = 0;
    bool isInTurn = false;
    RingLink turnQueue, frameEndQueue;
    RingLink followers;  // woken in this turn
    RingLink ended;      // to be destroyed when no task runs that might use their locals
    task::PromiseBase* running = nullptr;
};
