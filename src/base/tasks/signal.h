// Tells whoever listens, in the order in which they began to.
//
//     Signal<int> CoinsChanged;
//     wallet.CoinsChanged.Connect(Life, [this](int coins) { Show(coins); });  // listens until the scope ends
//     listening = wallet.CoinsChanged.Connect([](int coins) {...});           // as long as this Connection lives
//     CoinsChanged.Raise(12);
//
// A handler may connect and disconnect others, raise the signal again or delete it: one that was removed is not called
// any more, one that is new waits for the next time. One that fails is logged, and the rest go on.
#pragma once

#include "base/tasks/scope.h"

#include <functional>
#include <source_location>
#include <utility>

class Connection;

// A signal's ring holds its handlers and the marks of those who walk it.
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
    int running = 0;  // calls on the stack; what runs is deleted when the last of them returns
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
    // Walks the handlers while they come and go. Its two marks stand in the ring itself, so it even outlives the
    // signal.
    class Walk {
    public:
        explicit Walk(SignalBase& signal);
        ~Walk() { Return(); }
        SignalHandler* Next();
        void ReportFailure() const;  // inside a catch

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
