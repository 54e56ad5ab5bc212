// Things that end together. Every task, tween, delayed call and subscription starts in a scope (an object, a view, a
// popup, a map, the app) and ends with it, so nobody cleans up by hand and nothing wakes up in a map that was left.
#pragma once

#include <concepts>
#include <functional>

// A place in a ring of links. Leaving the ring needs no search, and leaving it twice is harmless.
class RingLink {
public:
    RingLink() = default;
    ~RingLink() { Leave(); }
    RingLink(const RingLink&) = delete;
    RingLink& operator=(const RingLink&) = delete;

    bool IsAlone() const { return next == this; }
    RingLink* Next() const { return next; }
    RingLink* Previous() const { return previous; }

    void Leave() {
        previous->next = next;
        next->previous = previous;
        previous = next = this;
    }
    // For a ring with a fixed first link this appends.
    void JoinBefore(RingLink& other) {
        Leave();
        previous = other.previous;
        next = &other;
        previous->next = other.previous = this;
    }

private:
    RingLink* previous = this;
    RingLink* next = this;
};

class Scope;

// Whatever ends with a scope.
class Bound : RingLink {
protected:
    Bound() = default;
    ~Bound() = default;

    // False when the scope has ended: then nothing may start in it.
    bool BindTo(Scope& scope);
    void Unbind() { Leave(); }
    bool IsBound() const { return !IsAlone(); }

private:
    friend Scope;
    // It has left the scope already and may delete itself.
    virtual void ScopeEnded() = 0;
};

class Scope final : Bound {
public:
    // The name shows in the log; it is not copied and must never go: a literal.
    explicit Scope(const char* name) : name(name) {}
    Scope(const char* name, Scope& parent);
    ~Scope();

    // Ends all that was started in it, the newest first. What starts in an ended scope ends at once.
    void End();
    bool HasEnded() const { return hasEnded; }

    // Ends what is left and begins anew: for what lives "while it is switched on".
    void Reopen();
    void Reopen(Scope& parent);

    // Runs when the scope ends; at once when it has ended.
    void Defer(std::function<void()> run);

    const char* Name() const { return name; }

private:
    friend Bound;
    void ScopeEnded() override { End(); }
    bool EndAll();

    const char* name;
    RingLink things;
    bool hasEnded = false;
    bool* wasDeleted = nullptr;  // tells a running End that its scope is gone
};

// Tasks and tweens that are given no scope belong to the Life of their object.
template <class Object>
concept HasLife = requires(Object& object) {
    { object.Life } -> std::convertible_to<Scope&>;
};
