// The publisher's way to the analytics kit and the crash reporter. Until InitializeAnalytics has found the kit
// available, every call does nothing.
#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

class OrrivantAnalyticsManager {
public:
    // A parameter without a value is left out, and a bool is sent as 1 or 0.
    using Value = std::variant<std::monostate, std::string, std::int64_t, double, bool>;
    using Parameters = std::vector<std::pair<std::string, Value>>;

    void InitializeAnalytics();
    bool IsAvailable() const { return isAvailable; }

    void SetAnalyticsCollectionEnabled(bool enabled);
    std::optional<std::string> GetAnalyticsInstanceId() const;
    void LogEvent(std::string_view name, const Parameters& parameters = {});
    void SetAnalyticsConsent(bool granted);
    void SetConsentForCcpa(bool accepted) { SetAnalyticsConsent(accepted); }

    // An empty id, key or message is ignored.
    void SetCrashUserId(std::string_view userId);
    void SetCrashCollectionEnabled(bool enabled);
    void SetCustomKey(std::string_view key, std::string_view value);
    void LogMessage(std::string_view message);  // a breadcrumb
    void LogException(const std::exception& exception);

private:
    bool isAvailable = false;
};
