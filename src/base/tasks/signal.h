// A signal calls its handlers in the order in which they were connected.
//
//     Signal<int> CoinsChanged;
//     wallet.CoinsChanged.Connect(Life, [this](int coins) { Show(coins); });  // listens until the scope ends
//     listening = wallet.CoinsChanged.Connect([](int coins) {...});           // as long as this Connection lives
//     CoinsChanged.Raise(12);
//
// A handler may connect and disconnect handlers, raise the signal again or delete it. A removed handler is no longer
// called; a new one is first called by the next Raise. An exception in a handler is logged and the others still run.
#pragma once

#include "base/tasks/scope.h"

#include <functional>
#include <source_location>
#include <utility>

class Connection;

// A node of a signal's list: either a handler or a marker of an iteration in progress.
struct SignalPlace : RingLink {
    explicit SignalPlace(bool isHandler = false) : IsHandler(isHandler) {}
    const bool IsHandler;
};

class SignalHandler : public SignalPlace, Bound {
protected:
    explicit SignalHandler(std::source_location where) : SignalPlace(true), where(where) {}
    virtual ~SignalHandler() = default;

private:
    friend class SignalBase;
    friend Connection;
    void ScopeEnded() override { Remove(); }
    void Remove();

    Connection* holder = nullptr;
    int running = 0;  // calls in progress; deletion is deferred until the last one returns
    bool wasRemoved = false;
    std::source_location where;
};

class [[nodiscard]] Connection {
public:
    Connection() = default;
    explicit Connection(SignalHandler& handler);
    ~Connection() { Stop(); }
    Connection(Connection&& other) noexcept;
    Connection& operator=(Connection&& other) noexcept;

    void Stop();
    explicit operator bool() const { return handler; }

private:
    friend SignalHandler;
    SignalHandler* handler = nullptr;
};

class SignalBase {
public:
    SignalBase() = default;
    ~SignalBase();
    SignalBase(const SignalBase&) = delete;
    SignalBase& operator=(const SignalBase&) = delete;

protected:
    // Iterates over the handlers while they may be added and removed. Its two markers are nodes of the list itself, so
    // it stays valid even if the signal is deleted.
    class Walk {
    public:
        explicit Walk(SignalBase& signal);
        ~Walk() { Return(); }
        SignalHandler* Next();
        void ReportFailure() const;  // call inside a catch block

    private:
        void Return();

        SignalPlace place, end;
        SignalHandler* current = nullptr;
    };

    void Add(SignalHandler& handler) { handler.SignalPlace::JoinBefore(handlers); }
    void Add(SignalHandler& handler, Scope& scope);

private:
    RingLink handlers;
};

template <class... Args>
class Signal : public SignalBase {
public:
    using Function = std::function<void(Args...)>;

    Connection Connect(Function call, std::source_location where = std::source_location::current()) {
        Handler* handler = new Handler(std::move(call), where);
        Add(*handler);
        return Connection(*handler);
    }
    void Connect(Scope& scope, Function call, std::source_location where = std::source_location::current()) {
        Add(*new Handler(std::move(call), where), scope);
    }

    void Raise(Args... args) {
        Walk walk(*this);
        while (SignalHandler* handler = walk.Next()) {
            try {
                static_cast<Handler*>(handler)->Call(args...);
            } catch (...) {
                walk.ReportFailure();
            }
        }
    }

private:
    struct Handler final : SignalHandler {
        Handler(Function call, std::source_location where) : SignalHandler(where), Call(std::move(call)) {}
        Function Call;
    };
};
