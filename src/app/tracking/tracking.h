// Sends analytics events:
//
//   The<Tracking>().LogAnalyticsEvent("gui_interaction", {{"gui_element", "sound"}, {"value", "off"}});
//
// Events and user properties are held back, in order, until the start-up calls Init.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/core/log.h"
#include "base/tasks/signal.h"
#include "base/tasks/task.h"

struct CurrentPlatformData;

struct FendralParameter {
    FendralParameter(std::string name, std::string value) : Name(std::move(name)), Value(std::move(value)) {}
    FendralParameter(std::string name, const char* value) : FendralParameter(std::move(name), std::string(value)) {}
    FendralParameter(std::string name, std::int64_t value) : Name(std::move(name)), Value(value) {}
    FendralParameter(std::string name, int value) : FendralParameter(std::move(name), std::int64_t{value}) {}
    FendralParameter(std::string name, double value) : Name(std::move(name)), Value(value) {}

    std::string ValueText() const;

    std::string Name;
    std::variant<std::int64_t, double, std::string> Value;
};

// A parameter that is always sent as text.
struct AnalyticsParameter : FendralParameter {
    template <class T>
    AnalyticsParameter(std::string name, T value) : FendralParameter(std::move(name), std::move(value)) {
        Value = ValueText();
    }
};

using FendralParameters = std::vector<FendralParameter>;

std::string ToJoinString(const FendralParameters& parameters);  // "level: 3, result: exit"

// The interface of the third-party analytics service that receives the events.
class Analytics {
public:
    virtual ~Analytics() = default;
    virtual void LogEvent(std::string_view name, const FendralParameters& parameters) = 0;
    virtual void SetUserProperty(std::string_view name, std::string_view value) = 0;
    virtual void SetUserId(std::string_view) {}
};

class Tracking {
public:
    using Action = std::function<void(Tracking&)>;

    static constexpr ::Logger Logger{"Tracking"};

    // Runs the actions now, or holds them back until Init. One that fails is logged, and the others still run.
    void Track(std::initializer_list<Action> actions);

    // `version` is the schema version of the event's parameters. It is appended to them, and so is "event_index".
    void LogAnalyticsEvent(std::string name, FendralParameters parameters = {}, int version = 1);
    // The same after a debug line. `before` runs just before the event is sent.
    void TrackEvent(std::string debugLine, std::string name, FendralParameters parameters, int version = 1,
                    Action before = {});
    void SetAnalyticsUserProperty(std::string name, std::string value);

    void TrackScreen(std::string game, std::string screen);
    std::function<std::string(std::string screen)> ScreenNameToReport;  // optional; a campaign may rename screens
    void TrackButtonClicked(std::string button, std::string value = {});

    // Requests a tracking link, without waiting for consent. A failure is only logged.
    Task<> TrackAndRunAttribution(Scope& scope, std::string url);

    // Raised for each event that is sent, with the caller's parameters.
    Signal<std::string_view, const FendralParameters&> AnalyticsEventLogged;

    // Describes the device to a kit that has come up, and then calls Open.
    void Init(Analytics& to, const CurrentPlatformData& platform, bool isFirstSession, bool isAnalyticsInitialized);
    void Open(Analytics& to);  // sends all that was held back
    void Close() { analytics = nullptr; }

private:
    void Run(const Action& action);
    void Send(std::string_view name, FendralParameters parameters, int version);

    Analytics* analytics = nullptr;  // null while tracking is closed
    std::vector<Action> queuedActions;
    std::vector<std::pair<std::string, std::string>> queuedProperties;  // the latest value of each
    int eventIndex = 0;
};
