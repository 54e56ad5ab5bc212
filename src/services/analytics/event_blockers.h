// Blockers can hold back the events of event_builders.h. An event is sent once all blockers have let it through.
#pragma once

#include <functional>
#include <vector>

class TrackingEventBlocker {
public:
    // Calls `onEventUnblocked` at once, or holds it until the blocker opens.
    void TrySendBlockableEvent(std::function<void()> onEventUnblocked);
    bool IsBlocked() const { return isBlocked; }

protected:
    explicit TrackingEventBlocker(bool isBlocked) : isBlocked(isBlocked) {}
    void SetBlocked(bool blocked);  // opening releases the held events in their order

private:
    bool isBlocked;
    std::vector<std::function<void()>> held;
};

// Open until the player refuses, and then closed until the player agrees. Trovara leaves it open: it tells the player's
// answers to the kits themselves (TrackingConsent).
class GdprTrackingEventBlocker : public TrackingEventBlocker {
public:
    GdprTrackingEventBlocker() : TrackingEventBlocker(false) {}
    void SetGdprConsent(bool isGranted) { SetBlocked(!isGranted); }
};

// Closed until a kit has started.
class SdkTrackingEventBlocker : public TrackingEventBlocker {
public:
    SdkTrackingEventBlocker() : TrackingEventBlocker(true) {}
    void OnSdkInitializationFinished() { SetBlocked(false); }
};

using EventBlockers = std::vector<TrackingEventBlocker*>;

// Runs `send` once, when every blocker has let it through.
void SendWhenUnblocked(const EventBlockers& blockers, std::function<void()> send);
