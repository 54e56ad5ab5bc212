// A context's two steps of the frame, as systems of the app's list.
#pragma once

// Tells listeners what changed.
template <class Context>
struct EventsOf {
    void Execute(Context& context) { context.DeliverEvents(); }
};

// Ends what lives one frame.
template <class Context>
struct CleanupOf {
    void Cleanup(Context& context) { context.CleanUp(); }
};
