/*
 * Keeps a signal's handlers in a ring and walks it while handlers come and go. A walk marks its
 * position and its end with nodes of its own and counts the handler it hands out as running, so
 * Remove can unlink a handler at once and leave the deletion to the walk that returns it last.
 */
#include "base/tasks/signal.h"

#include "base/core/log.h"

static Logger logger{"Signal"};

void SignalHandler::Remove() {
    SignalPlace::Leave();
    Unbind();
    if (holder) std::exchange(holder, nullptr)->handler = nullptr;
    wasRemoved = true;
    if (running == 0) delete this;
}

Connection::Connection(SignalHandler& handler) : handler(&handler) { handler.holder = this; }

Connection::Connection(Connection&& other) noexcept { *this = std::move(other); }

Connection& Connection::operator=(Connection&& other) noexcept {
    if (this == &other) return *this;
    Stop();
    handler = std::exchange(other.handler, nullptr);
    // Remove clears the pointer in the holder, so the handler must know its new one.
    if (handler) handler->holder = this;
    return *this;
}

void Connection::Stop() {
    if (handler) handler->Remove();
}

SignalBase::~SignalBase() {
    Walk walk(*this);
    while (SignalHandler* handler = walk.Next()) handler->Remove();
}

void SignalBase::Add(SignalHandler& handler, Scope& scope) {
    if (handler.BindTo(scope)) {
        Add(handler);
    } else {
        // The scope has ended, so the handler was never listed and is deleted here.
        handler.Remove();
    }
}

SignalBase::Walk::Walk(SignalBase& signal) {
    place.JoinBefore(*signal.handlers.Next());
    end.JoinBefore(signal.handlers);
}

SignalHandler* SignalBase::Walk::Next() {
    Return();
    while (true) {
        SignalPlace& next = static_cast<SignalPlace&>(*place.Next());
        if (&next == &end) return nullptr;
        // The marker passes the node before the call, so the handler may then leave the ring.
        place.JoinBefore(*next.Next());
        if (!next.IsHandler) continue;
        current = static_cast<SignalHandler*>(&next);
        ++current->running;
        return current;
    }
}

void SignalBase::Walk::Return() {
    SignalHandler* returned = std::exchange(current, nullptr);
    if (returned && --returned->running == 0 && returned->wasRemoved) delete returned;
}

void SignalBase::Walk::ReportFailure() const {
    // Rethrow the current exception so that Guarded logs it.
    Guarded(logger, NameOf(current->where), [] { throw; });
}
