// Sends analytics events:
//
//   The<Tracking>().LogAnalyticsEvent("gui_interaction", {{"gui_element", "sound"}, {"value", "off"}});
//
// Events are queued in order until the start-up calls Open.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/tasks/signal.h"

struct TrackingParameter {
    TrackingParameter(std::string name, std::string value) : Name(std::move(name)), Value(std::move(value)) {}
    TrackingParameter(std::string name, const char* value) : TrackingParameter(std::move(name), std::string(value)) {}
    TrackingParameter(std::string name, std::int64_t value) : Name(std::move(name)), Value(value) {}
    TrackingParameter(std::string name, int value) : TrackingParameter(std::move(name), std::int64_t{value}) {}
    TrackingParameter(std::string name, double value) : Name(std::move(name)), Value(value) {}

    std::string Name;
    std::variant<std::int64_t, double, std::string> Value;
};
using TrackingParameters = std::vector<TrackingParameter>;

// The interface of the third-party analytics service that receives the events.
class Analytics {
public:
    virtual ~Analytics() = default;
    virtual void LogEvent(std::string_view name, const TrackingParameters& parameters) = 0;
    virtual void SetUserProperty(std::string_view name, std::string_view value) = 0;
};

class Tracking {
public:
    // `version` is the schema version of the event's parameters.
    void LogAnalyticsEvent(std::string name, TrackingParameters parameters = {}, int version = 1);
    void SetAnalyticsUserProperty(std::string name, std::string value);
    void TrackScreen(std::string game, std::string screen);
    void TrackButtonClicked(std::string button, std::string value = {});

    // Raised for each event that is sent, with the caller's parameters.
    Signal<std::string_view, const TrackingParameters&> AnalyticsEventLogged;

    void Open(Analytics& to);
    void Close() { analytics = nullptr; }

private:
    struct Event {
        std::string Name;
        TrackingParameters Parameters;
        int Version;
    };
    void Send(Event event);

    Analytics* analytics = nullptr;  // null while tracking is closed
    std::vector<Event> waiting;
    std::vector<std::pair<std::string, std::string>> waitingProperties;  // the latest value of each
    int eventIndex = 0;
};
