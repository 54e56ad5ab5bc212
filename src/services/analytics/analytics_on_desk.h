// Stands in for the analytics service: what it would get is in the journal.
#pragma once

#include "app/tracking/tracking.h"

class AnalyticsOnDesk : public Analytics {
public:
    void LogEvent(std::string_view name, const TrackingParameters& parameters) override;
    void SetUserProperty(std::string_view name, std::string_view value) override;
};

// The start-up's steps.
class Loading;
void ConnectAnalytics(Loading& loading);
void OpenTracking(Loading& loading);
