#include "app/tracking/tracking.h"

#include <algorithm>
#include <utility>

void Tracking::LogAnalyticsEvent(std::string name, TrackingParameters parameters, int version) {
    Event event{std::move(name), std::move(parameters), version};
    analytics ? Send(std::move(event)) : waiting.push_back(std::move(event));
}

void Tracking::Send(Event event) {
    AnalyticsEventLogged.Raise(event.Name, event.Parameters);
    event.Parameters.emplace_back("version", event.Version);
    event.Parameters.emplace_back("event_index", eventIndex++);
    analytics->LogEvent(event.Name, event.Parameters);
}

void Tracking::SetAnalyticsUserProperty(std::string name, std::string value) {
    if (analytics) return analytics->SetUserProperty(name, value);
    const auto known = std::ranges::find(waitingProperties, name, [](const auto& property) { return property.first; });
    if (known == waitingProperties.end()) {
        waitingProperties.emplace_back(std::move(name), std::move(value));
    } else {
        known->second = std::move(value);
    }
}

void Tracking::TrackScreen(std::string game, std::string screen) {
    LogAnalyticsEvent("screen_view", {{"screen_name", std::move(screen)}, {"screen_class", std::move(game)}});
}

void Tracking::TrackButtonClicked(std::string button, std::string value) {
    TrackingParameters parameters{{"gui_element", std::move(button)}};
    if (!value.empty()) parameters.emplace_back("value", std::move(value));
    LogAnalyticsEvent("gui_interaction", std::move(parameters));
}

void Tracking::Open(Analytics& to) {
    analytics = &to;
    for (const auto& [name, value] : std::exchange(waitingProperties, {})) to.SetUserProperty(name, value);
    for (Event& event : std::exchange(waiting, {})) Send(std::move(event));
}
