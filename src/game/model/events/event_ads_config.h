// Interstitial ads between the stages of an event. A section of content/config/Trovara.json.
#pragma once

struct EventAdsConfig {
    bool EventsInterstitialsOptimizationEnabled = false;
    int EventsInterstitialsOptimizationShowAdInBetweenStagesTimeThreshold = 0;
};

template <class F>
void Fields(F& f, EventAdsConfig& c) {
    f("EventsInterstitialsOptimizationEnabled", c.EventsInterstitialsOptimizationEnabled)
        .Under("Events Interstitials Optimization")
        .Remote();
    f("EventsInterstitialsOptimizationShowAdInBetweenStagesTimeThreshold",
      c.EventsInterstitialsOptimizationShowAdInBetweenStagesTimeThreshold)
        .Remote();
}
