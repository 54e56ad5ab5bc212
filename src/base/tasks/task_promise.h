// How tasks work inside. To use them, read base/tasks/task.h.
//
// A coroutine frame holds a promise, which is bound to its scope and waits for one thing at a time. The outcome is kept
// in a separate State, shared by the task and its awaiters. An Answer has such a State too.
#pragma once

#include "base/tasks/scope.h"

#include <concepts>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <source_location>
#include <type_traits>
#include <utility>

enum class TaskStatus : std::uint8_t { Running, Succeeded, Failed, Cancelled };

template <class T = void>
class Task;

class Tasks;

namespace task {

class PromiseBase;

enum class WaitFor : std::uint8_t { Turn, Frame, GameTime, RealTime, FrameEnd, Condition, ScopeEnd };

struct [[nodiscard]] Wait {
    WaitFor Reason;
    double Amount = 0;
    Scope* Life = nullptr;  // the wait also finishes when this scope ends
};

template <class F>
struct [[nodiscard]] ConditionWait {
    F Condition;
    Scope* Life;
};

struct Nothing {};
template <class T>
using ValueOf = std::conditional_t<std::is_void_v<T>, Nothing, T>;

// The reference-counted outcome of a task or an Answer.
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
    bool wasSeen = false;  // an awaiter has received the exception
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

// Waits for a task to finish without taking its result or exception.
struct EndWait {
    StateUser State;
};

// A task waits for one thing at a time, so one list node is enough: it is in a scheduler queue or in the awaited State.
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
        condition = &wait.Condition;
        test = [](void* holds) -> bool { return (*static_cast<F*>(holds))(); };
        return {this, Begin({WaitFor::Condition, 0, wait.Life}, where)};
    }
    Suspension await_transform(EndWait end, std::source_location where = std::source_location::current()) {
        return {this, Begin(std::move(end.State), where)};
    }
    template <class T>
    ResultSuspension<T> await_transform(Task<T> task, std::source_location where = std::source_location::current()) {
        return {{this, Begin(std::move(task.state), where)}};
    }
    // Any type with AsTask() can be awaited.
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

    // Interrupts a wait when the scope that was passed to it ends.
    struct Interrupter final : Bound {
        explicit Interrupter(PromiseBase& promise) : Promise(promise) {}
        void ScopeEnded() override;
        using Bound::BindTo;
        using Bound::Unbind;
        PromiseBase& Promise;
    };

    static PromiseBase& At(RingLink& link) { return static_cast<PromiseBase&>(static_cast<Waiter&>(link)); }
    void ScopeEnded() override;

    // Returns true if the wait is already over and the task need not suspend.
    bool Begin(const Wait& wait, std::source_location where);
    bool Begin(StateUser other, std::source_location where);
    void Suspended() noexcept;
    void Resumed();
    void Finished() noexcept;
    StateUser TakeResult();

    std::coroutine_handle<> handle;
    StateUser awaited;
    Interrupter interrupter{*this};
    PromiseBase* caller = nullptr;  // the task on whose stack this one runs
    std::uint64_t number = 0;       // tasks are numbered in start order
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
