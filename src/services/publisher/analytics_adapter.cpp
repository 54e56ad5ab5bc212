/*
 * Puts the analytics kit and the crash reporter behind one flag. InitializeAnalytics sets
 * isAvailable from the kit's check of its dependencies; while it is false, the other methods do
 * nothing or return no id. Calls made too early are dropped, not queued.
 */
#include "services/publisher/analytics_adapter.h"

#include "app/tracking/crash_reporter.h"
#include "base/core/the.h"
#include "services/kits/analytics_kit.h"
#include "services/publisher/orrivant_log.h"

static constexpr std::string_view Filter = "ANALYTICS-ADAPTER";

void OrrivantAnalyticsManager::InitializeAnalytics() {
    const std::string status = The<AnalyticsKit>().CheckAndFixDependencies();
    isAvailable = status == AnalyticsKit::Available;
    if (!isAvailable) {
        const std::string reason = "Could not resolve all analytics dependencies: " + status;
        OrrivantLog::LogError(Filter, reason);
        // The log hears of either outcome, so it knows whether the crash reporter can be used.
        return OrrivantLog::OnCrashReporterUnavailable(reason);
    }
    OrrivantLog::OnCrashReporterReady();
    OrrivantLog::Log(Filter, "Analytics initialized successfully");
}

void OrrivantAnalyticsManager::SetAnalyticsCollectionEnabled(bool enabled) {
    if (isAvailable) The<AnalyticsKit>().SetCollectionEnabled(enabled);
}

std::optional<std::string> OrrivantAnalyticsManager::GetAnalyticsInstanceId() const {
    if (!isAvailable) return std::nullopt;
    std::optional<std::string> id = The<AnalyticsKit>().InstanceId();
    // Logged only for a kit that is available but has no id; an unavailable one was reported at
    // initialization.
    if (!id) OrrivantLog::LogError(Filter, "Failed to get analytics instance ID: the kit has none");
    return id;
}

void OrrivantAnalyticsManager::LogEvent(std::string_view name, const Parameters& parameters) {
    if (!isAvailable) return;
    FendralParameters typed;
    for (const auto& [key, value] : parameters) {
        std::visit(
            [&]<class T>(const T& given) {
                // A bool is sent as 1 or 0, and a monostate is left out: a=true with an empty b
                // gives only a=1. The choice is made at compile time for each type of the variant.
                if constexpr (std::is_same_v<T, bool>) {
                    typed.emplace_back(key, given ? 1 : 0);
                } else if constexpr (!std::is_same_v<T, std::monostate>) {
                    typed.emplace_back(key, given);
                }
            },
            value);
    }
    The<AnalyticsKit>().LogEvent(name, typed);
}

void OrrivantAnalyticsManager::SetAnalyticsConsent(bool granted) {
    if (isAvailable) The<AnalyticsKit>().SetConsent(granted);
}

void OrrivantAnalyticsManager::SetCrashUserId(std::string_view userId) {
    // An empty id is ignored, so it cannot replace one set earlier, such as the device's id from
    // start-up.
    if (isAvailable && !userId.empty()) The<CrashReporter>().SetUserId(userId);
}

void OrrivantAnalyticsManager::SetCrashCollectionEnabled(bool enabled) {
    if (isAvailable) The<CrashReporter>().SetCollectionEnabled(enabled);
}

void OrrivantAnalyticsManager::SetCustomKey(std::string_view key, std::string_view value) {
    if (isAvailable && !key.empty()) The<CrashReporter>().SetCustomKey(key, value);
}

void OrrivantAnalyticsManager::LogMessage(std::string_view message) {
    if (isAvailable && !message.empty()) The<CrashReporter>().Log(message);
}

void OrrivantAnalyticsManager::LogException(const std::exception& exception) {
    // Only the text of what() is passed on, not the exception's type.
    if (isAvailable) The<CrashReporter>().LogException(exception.what());
}
