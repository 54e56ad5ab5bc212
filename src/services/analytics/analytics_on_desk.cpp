/*
 * Turns analytics events and user properties into journal lines, and opens the tracking on the
 * analytics service. OpenTracking returns early while no such service is provided, so
 * ConnectAnalytics or another maker of one has to run before it.
 */
#include "services/analytics/analytics_on_desk.h"

#include "app/hub/fendral_service.h"
#include "app/startup/loader.h"
#include "base/text/text.h"
#include "engine/device/device.h"

void AnalyticsOnDesk::LogEvent(std::string_view name, const TrackingParameters& parameters) {
    std::string line;
    for (const TrackingParameter& each : parameters) {
        // A parameter `a` of 1 adds " a=1", and an event without parameters ends after its name.
        std::visit([&](const auto& value) { line += fmt::format(" {}={}", each.Name, value); }, each.Value);
    }
    The<Journal>().Write("analytics: {}{}", name, line);
}

void AnalyticsOnDesk::SetUserProperty(std::string_view name, std::string_view value) {
    // A new name starts with an empty entry, so an empty first value counts as unchanged and is
    // not written.
    std::string& before = known[std::string(name)];
    if (before == value) return;  // this is called with every event
    before = value;
    The<Journal>().Write("analytics: the player's {} is {}", name, value);
}

void ConnectAnalytics(Loading& loading) { loading.Make<AnalyticsOnDesk, Analytics>(); }

void OpenTracking(Loading& loading) {
    if (!Maybe<Analytics>()) return;
    Analytics& analytics = The<Analytics>();
    analytics.SetUserProperty("device_ram", ToText(The<Device>().MemoryMegabytes));
    analytics.SetUserProperty("is_debug", The<FendralService>().CurrentPlatform.IsSandbox() ? "True" : "False");
    if (The<FendralService>().IsFirstSession) {
        const double secondsSinceStart = The<Clock>().UnscaledTime();
        analytics.SetUserProperty("custom_first_login_time", FormatValue(secondsSinceStart, "N2"));
    }
    The<Tracking>().Open(analytics);
    loading.Life.Defer([] { The<Tracking>().Close(); });
}
