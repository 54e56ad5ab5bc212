// Coroutines. A function that returns a Task may co_await time, conditions and other tasks.
//
//     Task<> MapCompletion::Celebrate(Scope& map) {
//         co_await PlayVictory(map);
//         co_await Seconds(config.PopupDelay);
//         ui.Open("MapCompletePopup");  // never in a map that was left
//     }
//     Celebrate(map).Forget();
//
// A task runs immediately until it first suspends. It belongs to the first Scope& among its parameters, or else to the
// Life of its object. When that scope ends, the task is cancelled where it is suspended: its locals are destroyed and
// no further line runs. A task that ends its own scope continues to its next co_await. Awaiting a cancelled task yields
// T{}, so the default value of T must mean "no result".
//
// An exception propagates to the awaiting task. If there is none, it is logged.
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

    Task() = default;  // an empty task; awaiting it does not suspend
    explicit Task(task::StateUser state) : state(std::move(state)) {}

    bool IsRunning() const { return state && state->Status() == TaskStatus::Running; }
    // Cancelled means that the task's scope ended before it finished.
    TaskStatus Status() const { return state ? state->Status() : TaskStatus::Cancelled; }

    // Marks the task as deliberately not awaited. If it fails, the exception is logged.
    void Forget() const {}

private:
    friend task::PromiseBase;
    friend task::StateUser StateOf(const Task& task) { return task.state; }
    task::StateUser state;
};

// A one-shot result that other code supplies later, like a promise. Only the first value given counts.
//
//     Answer<Reply> reply{Life};                            // in a popup; ends with it
//     void YesClicked() { reply.Give(Reply::Yes); }
//     Task<Reply> Asked() const { return reply.Asked(); }  // the caller does co_await popup->Asked()
//
// If it ends without a value, awaiting tasks resume with T{}.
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

    // Returns false if a value was already given or the scope has ended.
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

// Awaitables. Tasks resume in the frame's task turn, which follows the game's systems and the objects' frame callbacks.
// If a scope is passed, the wait also finishes when that scope ends, and the task continues.

// Waits for the next task turn, which is this frame's unless that has already begun.
inline task::Wait Turn() { return {task::WaitFor::Turn, 1}; }
// Waits n + 1 turns: called before this frame's turn, it resumes n frames later.
inline task::Wait Frames(int n) { return {task::WaitFor::Turn, n > 0 ? n + 1.0 : 1.0}; }
// Waits for the next frame's turn, never this frame's. Use it in loops that run once per frame.
inline task::Wait NextFrame() { return {task::WaitFor::Frame, 1}; }
// Resumes after this frame has been drawn.
inline task::Wait EndOfFrame() { return {task::WaitFor::FrameEnd}; }

inline task::Wait Seconds(double seconds, Time time = Time::Game) {
    return {time == Time::Real ? task::WaitFor::RealTime : task::WaitFor::GameTime, seconds};
}
inline task::Wait Seconds(double seconds, Time time, Scope& until) {
    task::Wait wait = Seconds(seconds, time);
    wait.Life = &until;
    return wait;
}
inline task::Wait Seconds(double seconds, Scope& until) { return Seconds(seconds, Time::Game, until); }

// Waits for a condition, which is tested immediately and then once per turn.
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

// Returns the index of the first task to finish, whether it succeeded or not. The others keep running; to cancel them,
// start all in a scope of their own and end it.
template <class... T>
Task<int> AnyOf(Scope& scope, const Task<T>&... tasks) {
    return task::AnyOf(scope, {StateOf(tasks)...});
}

// Waits for all tasks, then rethrows the first failure in argument order.
template <class... T>
Task<> AllOf(Scope& scope, const Task<T>&... tasks) {
    return task::AllOf(scope, {StateOf(tasks)...});
}
Task<> AllOf(Scope& scope, const std::vector<Task<>>& tasks);

// Runs the callback after a real-time delay in whole milliseconds, or immediately if that is 0.
void Later(Scope& scope, double seconds, std::function<void()> run);

// The scheduler that resumes tasks. The frame loop calls it.
class Tasks {
public:
    explicit Tasks(const Clock& clock);
    ~Tasks();
    Tasks(const Tasks&) = delete;
    Tasks& operator=(const Tasks&) = delete;

    // Resumes the tasks that are due, in the order in which they suspended. A task awaiting one that finishes now
    // resumes in this turn too; any other wait that starts now is left for the next turn.
    void RunTurn();
    void RunEndOfFrame();
    // Runs the actions queued on The<MainThread>(); see base/tasks/main_thread.h.
    void RunMainThreadActions();

private:
    friend task::PromiseBase;
    friend task::State;

    void Run(RingLink& queue);
    void Resume(task::PromiseBase& promise);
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
    RingLink ended;      // destroyed once no running task can still use their locals
    task::PromiseBase* running = nullptr;
};
