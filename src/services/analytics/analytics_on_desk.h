// A simulated analytics service for the desktop. It writes what it receives to the journal.
#pragma once

#include <map>

#include "app/tracking/tracking.h"

class AnalyticsOnDesk : public Analytics {
public:
    void LogEvent(std::string_view name, const TrackingParameters& parameters) override;
    void SetUserProperty(std::string_view name, std::string_view value) override;

private:
    std::map<std::string, std::string, std::less<>> known;  // the user properties
};

// Start-up loaders.
class Loading;
void ConnectAnalytics(Loading& loading);
void OpenTracking(Loading& loading);
