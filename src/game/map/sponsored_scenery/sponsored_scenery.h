// Counts how often a sponsor's objects come into view, and reports the counts to analytics every 30 seconds. A thing of
// the scenery is marked with the component "EnvironmentImpressionTrackerTargetBehaviour".
#pragma once

#include <set>
#include <string>

#include "base/containers/ordered_map.h"
#include "base/tasks/signal.h"
#include "base/tasks/task.h"

class Loading;

struct EnvironmentImpressionTrackerConfig {
    bool IsEnabled = false;
};
template <class F>
void Fields(F& f, EnvironmentImpressionTrackerConfig& c) {
    f("IsEnabled", c.IsEnabled).Remote();
}

// A session of viewing ends with each interstitial or video. In a session, each id counts as unique once.
class EnvironmentImpressionTrackerService {
public:
    EnvironmentImpressionTrackerService();

    void ImpressionVisible(const std::string& impressionId);
    void RefreshSession();
    void TrackImpressions();
    int Session() const { return session; }

private:
    Task<> ReportRegularly(Scope& scope);

    std::set<std::string> uniqueImpressionsThisSession;
    OrderedMap<std::string, int> regularImpressions, uniqueImpressions;  // since the last report
    int session = 0;
    Scope life{"sponsored scenery"};
};

// The loader. It also hands the sponsor's screen names to analytics.
void StartEnvironmentImpressionTracker(Loading& loading);
