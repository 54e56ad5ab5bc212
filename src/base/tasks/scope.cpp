/*
 * Keeps what is bound to a scope in a ring and ends it from the newest back. End, both Reopen
 * overloads and the destructor all go through EndAll, which has to survive callbacks that change
 * or delete the scope.
 */
#include "base/tasks/scope.h"

#include "base/core/log.h"

static Logger logger{"Scope"};

namespace {

// Owns itself: it lives on the heap until ScopeEnded has run the callback, at once if the scope
// had already ended.
class Deferred final : Bound {
public:
    static void In(Scope& scope, std::function<void()> run) {
        Deferred* deferred = new Deferred(scope.Name(), std::move(run));
        if (!deferred->BindTo(scope)) deferred->ScopeEnded();
    }

private:
    Deferred(const char* scope, std::function<void()> run) : scope(scope), run(std::move(run)) {}

    void ScopeEnded() override {
        Guarded(logger, scope, run);
        delete this;
    }

    const char* scope;
    std::function<void()> run;
};

}  // namespace

bool Bound::BindTo(Scope& scope) {
    if (scope.hasEnded) return false;
    // Joining before the sentinel appends, so things.Previous() is the newest.
    JoinBefore(scope.things);
    return true;
}

Scope::Scope(const char* name, Scope& parent) : name(name) { hasEnded = !BindTo(parent); }

Scope::~Scope() {
    do End();
    while (!hasEnded);  // a callback may have reopened it
    if (wasDeleted) *wasDeleted = true;
}

void Scope::End() { EndAll(); }

// False when the scope was deleted meanwhile.
bool Scope::EndAll() {
    Unbind();
    hasEnded = true;

    bool deleted = false;
    // EndAll can be nested through a callback; each call restores the outer flag, or sets it when
    // the scope is gone, so every level stops touching members.
    bool* const outer = wasDeleted;
    wasDeleted = &deleted;
    // A callback may end, reopen or delete this scope.
    while (hasEnded && !things.IsAlone()) {
        Bound& newest = static_cast<Bound&>(*things.Previous());
        newest.Unbind();
        newest.ScopeEnded();
        if (deleted) {
            if (outer) *outer = true;
            return false;
        }
    }
    wasDeleted = outer;
    return true;
}

void Scope::Reopen() {
    // After false, `this` no longer exists and hasEnded must not be written.
    if (EndAll()) hasEnded = false;
}

void Scope::Reopen(Scope& parent) {
    if (EndAll()) hasEnded = !BindTo(parent);
}

void Scope::Defer(std::function<void()> run) { Deferred::In(*this, std::move(run)); }
