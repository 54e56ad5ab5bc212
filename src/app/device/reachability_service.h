// Whether the internet can be reached. The phone knows which network it is in; whether that leads anywhere, only a
// server can tell: the one that the configuration of the app names.
#pragma once

#include "base/tasks/signal.h"
#include "base/tasks/task.h"
#include "engine/device/device.h"

enum class Reachability { None, Online, Offline };  // None: nobody has asked yet

class ReachabilityService {
public:
    ReachabilityService();

    // Asks right now. Ends after 15 seconds at the latest, then with no.
    Task<bool> IsOnline(Scope& scope) const;

    // Asks again and again, as the configuration of the app says.
    Task<> KeepAsking(Scope& scope);
    Reachability Last() const { return last; }
    Signal<Reachability> Changed;

private:
    void FollowNetwork();
    void TellNetwork() const;

    NetworkKind network;
    Reachability last = Reachability::None;
    Connection frames;
};
