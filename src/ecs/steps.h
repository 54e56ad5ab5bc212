// Systems that run a context's two frame steps from the app's system list.
#pragma once

// Notifies listeners of changes.
template <class Context>
struct EventsOf {
    void Execute(Context& context) { context.DeliverEvents(); }
};

// Removes one-frame records.
template <class Context>
struct CleanupOf {
    void Cleanup(Context& context) { context.CleanUp(); }
};
