// Lifetimes. Every task, tween, delayed call and subscription starts in a scope (an object, a view, a popup, a map, the
// app) and is cancelled when that ends. So there is no manual cleanup, and no callback fires for a map that was left.
#pragma once

#include <concepts>
#include <functional>

// A node of an intrusive circular doubly linked list. Unlinking takes constant time and may be repeated.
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
    // Inserts this node before `other`. If `other` is the list's sentinel, this appends.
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

// The base class of everything that ends with a scope.
class Bound : RingLink {
protected:
    Bound() = default;
    ~Bound() = default;

    // Returns false if the scope has already ended; the caller must then not start its work.
    bool BindTo(Scope& scope);
    void Unbind() { Leave(); }

private:
    friend Scope;
    // Called after the object is unlinked from the scope, so it may delete itself.
    virtual void ScopeEnded() = 0;
};

class Scope final : Bound {
public:
    // The name appears in the log. It is not copied; pass a string literal.
    explicit Scope(const char* name) : name(name) {}
    Scope(const char* name, Scope& parent);
    ~Scope();

    // Ends everything bound to the scope, newest first. Anything started in an ended scope ends immediately.
    void End();
    bool HasEnded() const { return hasEnded; }

    // Ends the scope and makes it usable again, for lifetimes that recur, such as "while enabled".
    void Reopen();
    void Reopen(Scope& parent);

    // Runs the callback when the scope ends, or immediately if it already has.
    void Defer(std::function<void()> run);

    const char* Name() const { return name; }

private:
    friend Bound;
    void ScopeEnded() override { End(); }
    bool EndAll();

    const char* name;
    RingLink things;
    bool hasEnded = false;
    bool* wasDeleted = nullptr;  // lets a running End detect that the scope was deleted
};

// Tasks and tweens that are given no scope belong to the Life of their object.
template <class Object>
concept HasLife = requires(Object& object) {
    { object.Life } -> std::convertible_to<Scope&>;
};
