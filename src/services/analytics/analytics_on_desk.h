// Stands in for the analytics service: what it would get is in the journal.
#pragma once

#include <map>

#include "app/tracking/tracking.h"

class AnalyticsOnDesk : public Analytics {
public:
    void LogEvent(std::string_view name, const TrackingParameters& parameters) override;
    void SetUserProperty(std::string_view name, std::string_view value) override;

private:
    std::map<std::string, std::string, std::less<>> known;  // about the player
};

// The start-up's steps.
class Loading;
void ConnectAnalytics(Loading& loading);
void OpenTracking(Loading& loading);
