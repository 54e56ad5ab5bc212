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

#include "base/clock.h"
#include "base/scope.h"
#include "base/the.h"

#include <concepts>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <source_location>
#include <type_traits>
#include <utility>
#include <vector>

enum class Time : std::uint8_t {
    Game,  // stands still while the clock's scale is 0
    Real,
};

enum class TaskStatus : std::uint8_t { Running, Succeeded, Failed, Cancelled };

template <class T = void>
class Task;

class MainThread;
class Tasks;

namespace task {

class PromiseBase;

enum class WaitFor : std::uint8_t { Turn, Frame, GameTime, RealTime, FrameEnd, Condition, ScopeEnd };

struct [[nodiscard]] Wait {
    WaitFor What;
    double Amount = 0;
    Scope* Until = nullptr;  // its end ends the wait as well
};

template <class F>
struct [[nodiscard]] ConditionWait {
    F Holds;
    Scope* Until;
};

struct Nothing {};
template <class T>
using ValueOf = std::conditional_t<std::is_void_v<T>, Nothing, T>;

// What became of a task or an answer. Tasks, answers and those who wait share it; it goes with the last of them.
class State {
public:
    State() = default;
    State(const State&) = delete;
    State& operator=(const State&) = delete;

    TaskStatus Status() const { return status; }
    void Finish(TaskStatus how);
    void RethrowFailure();

protected:
    friend class StateUser;
    virtual ~State();

private:
    friend PromiseBase;
    friend Tasks;

    TaskStatus status = TaskStatus::Running;
    bool wasSeen = false;  // somebody who waited got the failure
    int users = 0;
    RingLink waiting;
    std::exception_ptr failure;
    const char* scope = nullptr;
    std::source_location lastWait;
};

template <class T>
struct ValueState final : State {
    [[no_unique_address]] ValueOf<T> Value{};
};

class StateUser {
public:
    StateUser() = default;
    explicit StateUser(State* state) : state(state) {
        if (state) ++state->users;
    }
    ~StateUser() {
        if (state && --state->users == 0) delete state;
    }
    StateUser(const StateUser& other) : StateUser(other.state) {}
    StateUser(StateUser&& other) noexcept : state(std::exchange(other.state, nullptr)) {}
    StateUser& operator=(StateUser other) noexcept {
        std::swap(state, other.state);
        return *this;
    }

    State* Get() const { return state; }
    State* operator->() const { return state; }
    explicit operator bool() const { return state; }
    bool IsOnly() const { return state->users == 1; }

private:
    State* state = nullptr;
};

// A wait for the end only, whatever came of it.
struct EndWait {
    StateUser Of;
};

// A task waits for one thing at a time, so one link is enough: in a queue of Tasks or with the state it waits for.
struct Waiter : RingLink {};

class PromiseBase : Bound, Waiter {
public:
    struct Suspension {
        PromiseBase* Promise;
        bool IsOver;
        bool await_ready() const noexcept { return IsOver; }
        void await_suspend(std::coroutine_handle<>) const noexcept { Promise->Suspended(); }
        void await_resume() const { Promise->Resumed(); }
    };
    struct FinalSuspension {
        PromiseBase* Promise;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) const noexcept { Promise->Finished(); }
        void await_resume() const noexcept {}
    };
    template <class T>
    struct ResultSuspension : Suspension {
        T await_resume() const {
            const StateUser awaited = Suspension::Promise->TakeResult();
            if constexpr (!std::is_void_v<T>) {
                if (!awaited || awaited->Status() != TaskStatus::Succeeded) return T{};
                T& value = static_cast<ValueState<T>*>(awaited.Get())->Value;
                if constexpr (std::is_copy_constructible_v<T>) {
                    if (!awaited.IsOnly()) return value;
                }
                return std::move(value);
            }
        }
    };

    Suspension initial_suspend() noexcept { return {this, !hasEnded}; }
    FinalSuspension final_suspend() noexcept { return {this}; }
    void unhandled_exception() noexcept;

    Suspension await_transform(Wait wait, std::source_location where = std::source_location::current()) {
        return {this, Begin(wait, where)};
    }
    template <class F>
    Suspension await_transform(ConditionWait<F>&& wait, std::source_location where = std::source_location::current()) {
        condition = &wait.Holds;
        test = [](void* holds) -> bool { return (*static_cast<F*>(holds))(); };
        return {this, Begin({WaitFor::Condition, 0, wait.Until}, where)};
    }
    Suspension await_transform(EndWait end, std::source_location where = std::source_location::current()) {
        return {this, Begin(std::move(end.Of), where)};
    }
    template <class T>
    ResultSuspension<T> await_transform(Task<T> task, std::source_location where = std::source_location::current()) {
        return {{this, Begin(std::move(task.state), where)}};
    }
    // Whatever else can be waited for shows itself as a task.
    template <class Awaited>
        requires requires(const Awaited& awaited) { awaited.AsTask(); }
    auto await_transform(const Awaited& awaited, std::source_location where = std::source_location::current()) {
        return await_transform(awaited.AsTask(), where);
    }

protected:
    PromiseBase(Scope& scope, std::coroutine_handle<> handle, State* state);
    ~PromiseBase() = default;

    StateUser state;

private:
    friend Tasks;
    friend State;

    // The end of another scope that was given to a wait.
    struct Breaker final : Bound {
        explicit Breaker(PromiseBase& promise) : Promise(promise) {}
        void ScopeEnded() override;
        using Bound::BindTo;
        using Bound::Unbind;
        PromiseBase& Promise;
    };

    static PromiseBase& At(RingLink& link) { return static_cast<PromiseBase&>(static_cast<Waiter&>(link)); }
    void ScopeEnded() override;

    // True when there is nothing to wait for.
    bool Begin(const Wait& wait, std::source_location where);
    bool Begin(StateUser other, std::source_location where);
    void Suspended() noexcept;
    void Resumed();
    void Finished() noexcept;
    StateUser TakeResult();

    std::coroutine_handle<> handle;
    StateUser awaited;
    Breaker breaker{*this};
    PromiseBase* caller = nullptr;  // the task on whose stack this one runs
    std::uint64_t number = 0;       // in order of their start
    bool isRunning = false, hasEnded = false;
    WaitFor waitsFor = WaitFor::Turn;
    double until = 0;
    bool (*test)(void*) = nullptr;
    void* condition = nullptr;
};

template <class T>
struct PromiseOf : PromiseBase {
    using PromiseBase::PromiseBase;
    void return_value(T value) { static_cast<ValueState<T>*>(state.Get())->Value = std::move(value); }
};
template <>
struct PromiseOf<void> : PromiseBase {
    using PromiseBase::PromiseBase;
    void return_void() {}
};

template <class Object>
concept HasLife = requires(Object& object) {
    { object.Life } -> std::convertible_to<Scope&>;
};

template <class First, class... Rest>
Scope& ScopeAmong(First& first, Rest&... rest) {
    if constexpr (std::is_same_v<First, Scope>) {
        return first;
    } else if constexpr ((std::is_same_v<Rest, Scope> || ...)) {
        return ScopeAmong(rest...);
    } else {
        static_assert(HasLife<First>, "a task needs a scope: a parameter Scope&, or an object with a Life");
        return first.Life;
    }
}

template <class T>
struct Promise final : PromiseOf<T> {
    template <class... Parameters>
    explicit Promise(Parameters&... parameters)
        : PromiseOf<T>(ScopeAmong(parameters...), std::coroutine_handle<Promise>::from_promise(*this),
                       new ValueState<T>) {}
    Task<T> get_return_object() { return Task<T>(this->state); }
};

}  // namespace task

template <class T>
class [[nodiscard]] Task {
public:
    using promise_type = task::Promise<T>;

    Task() = default;  // nothing to wait for
    explicit Task(task::StateUser state) : state(std::move(state)) {}

    bool IsRunning() const { return state && state->Status() == TaskStatus::Running; }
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
    // What others added to The<MainThread>(); see base/main_thread.h.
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
