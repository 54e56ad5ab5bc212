// Whether the internet can be reached. The device knows only its kind of network, so the service polls the server named
// in AppConfig::ReachabilityHost.
#pragma once

#include "base/tasks/signal.h"
#include "base/tasks/task.h"
#include "engine/device/device.h"

enum class Reachability { None, Online, Offline };  // None: not checked yet

class ReachabilityService {
public:
    ReachabilityService();

    // Checks now. Returns false after a timeout of 15 seconds.
    static Task<bool> IsOnline(Scope& scope);

    // Polls at the intervals set in AppConfig.
    Task<> Poll(Scope& scope);
    Reachability Last() const { return last; }
    Signal<Reachability> Changed;

private:
    void FollowNetwork();
    void ReportNetwork() const;

    NetworkKind network;
    Reachability last = Reachability::None;
    Connection frames;
};
