/*
 * Holds back actions and user properties while no analytics service is set, and passes them on
 * directly once one is. Events become actions that end in Send, which numbers them and hands them
 * over. Open sets the service and empties both queues; Init can describe the device first and then
 * calls Open. After Close, new calls queue up again.
 */
#include "app/tracking/tracking.h"

#include <algorithm>
#include <utility>

#include "app/hub/current_platform_data.h"
#include "base/core/clock.h"
#include "base/core/the.h"
#include "base/text/text.h"
#include "base/text/true_or_false.h"
#include "engine/device/device.h"
#include "engine/network/network.h"

std::string FendralParameter::ValueText() const {
    return std::visit([](const auto& value) { return fmt::format("{}", value); }, Value);
}

std::string ToJoinString(const FendralParameters& parameters) {
    std::string text;
    for (const FendralParameter& each : parameters) {
        text += fmt::format("{}{}: {}", text.empty() ? "" : ", ", each.Name, each.ValueText());
    }
    return text;
}

void Tracking::Track(std::initializer_list<Action> actions) {
    for (const Action& action : actions) {
        // Empty actions, such as an omitted `before`, are skipped here; calling one would throw.
        if (action) analytics ? Run(action) : queuedActions.push_back(action);
    }
}

void Tracking::Run(const Action& action) {
    Guarded(Logger, "a tracking action failed", [&] { action(*this); });
}

void Tracking::LogAnalyticsEvent(std::string name, FendralParameters parameters, int version) {
    // The lambda owns its name and parameters, because it may run long after this call returns.
    Track({[name = std::move(name), parameters = std::move(parameters), version](Tracking& tracking) {
        tracking.Send(name, parameters, version);
    }});
}

void Tracking::TrackEvent(std::string debugLine, std::string name, FendralParameters parameters, int version,
                          Action before) {
    // The line, `before` and the event are separate actions, so a failing `before` does not stop
    // the event.
    Track({[line = std::move(debugLine)](Tracking&) { Logger.Debug("{}", line); }, std::move(before)});
    LogAnalyticsEvent(std::move(name), std::move(parameters), version);
}

void Tracking::Send(std::string_view name, FendralParameters parameters, int version) {
    // Raised before the two additions, so listeners see the caller's parameters alone.
    AnalyticsEventLogged.Raise(name, parameters);
    parameters.emplace_back("version", version);
    // Counted on sending, not on queueing. If LogEvent throws, the number is still used up.
    parameters.emplace_back("event_index", eventIndex++);
    analytics->LogEvent(name, parameters);
}

void Tracking::SetAnalyticsUserProperty(std::string name, std::string value) {
    if (analytics) {
        Guarded(Logger, name, [&] { analytics->SetUserProperty(name, value); });
        return;
    }
    Logger.Debug("Tracking: Won't set/send analytics user property '{}' because the user has not consented.", name);
    const auto known = std::ranges::find(queuedProperties, name, [](const auto& property) { return property.first; });
    if (known == queuedProperties.end()) {
        queuedProperties.emplace_back(std::move(name), std::move(value));
    } else {
        // A newer value takes the old one's place in the queue, so each name is held only once.
        known->second = std::move(value);
    }
}

void Tracking::TrackScreen(std::string game, std::string screen) {
    // Renamed at the time of the call, not when a queued event is sent.
    if (ScreenNameToReport) screen = ScreenNameToReport(std::move(screen));
    TrackEvent(fmt::format("TrackScreen Game: {} Screen: {}", game, screen), "screen_view",
               {{"screen_name", screen}, {"screen_class", game}});
}

void Tracking::TrackButtonClicked(std::string button, std::string value) {
    FendralParameters parameters{{"gui_element", button}};
    if (!value.empty()) parameters.emplace_back("value", value);
    TrackEvent(fmt::format("TrackButtonClicked Button: {} Value: {}", button, value), "gui_interaction",
               std::move(parameters));
}

Task<> Tracking::TrackAndRunAttribution(Scope& scope, std::string url) {
    const WebAnswer answer = co_await The<Network>().Ask(scope, {.Url = url});
    if (!answer.Succeeded()) Logger.Warn("Track and Run failed: {}", url);
}

void Tracking::Init(Analytics& to, const CurrentPlatformData& platform, bool isFirstSession,
                    bool isAnalyticsInitialized) {
    // Set before the properties below, which would otherwise be queued.
    analytics = &to;
    if (isAnalyticsInitialized) {
        const Device& device = The<Device>();
        Guarded(Logger, "the user id", [&] { to.SetUserId(device.Id); });
        SetAnalyticsUserProperty("device_ram", ToText(device.MemoryMegabytes));
        SetAnalyticsUserProperty("is_debug", TrueOrFalse(platform.IsDevelopmentBuild));
        if (isFirstSession) {
            SetAnalyticsUserProperty("custom_first_login_time", FormatValue(The<Clock>().UnscaledTime(), "N2"));
        }
    }
    Open(to);
}

void Tracking::Open(Analytics& to) {
    analytics = &to;
    // Each queue is emptied before its loop, so a later Open repeats nothing. Properties go first,
    // even those set after a queued event.
    for (auto& [name, value] : std::exchange(queuedProperties, {})) SetAnalyticsUserProperty(name, std::move(value));
    for (const Action& action : std::exchange(queuedActions, {})) Run(action);
}
