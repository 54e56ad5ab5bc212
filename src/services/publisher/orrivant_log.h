// The log of the publisher's services, and the keys that they attach to crash reports.
#pragma once

#include <map>
#include <string>
#include <string_view>

enum class OrrivantLogLevel { Debug = 1, Prod = 2 };

// Lines reach the game's log only at the level Debug, which the remote value "orrivant_logs_enabled" turns on. At both
// levels they are breadcrumbs for the crash reporter, once that is ready.
namespace OrrivantLog {
void UpdateLogLevel(OrrivantLogLevel level);
void Log(std::string_view filter, std::string_view message);
// A critical error is also reported as a non-fatal exception.
void LogError(std::string_view filter, std::string_view message, bool isCritical = false);

// The analytics adapter calls one of these after it has tried to start.
void OnCrashReporterReady();
void OnCrashReporterUnavailable(std::string_view reason);
}  // namespace OrrivantLog

// Keeps the keys until the crash reporter is ready; later ones are written at once. The core provides it.
class CrashContext {
public:
    static void SetKey(const std::string& key, const std::string& value);

private:
    friend void OrrivantLog::OnCrashReporterReady();
    friend void OrrivantLog::OnCrashReporterUnavailable(std::string_view reason);

    std::map<std::string, std::string> keys;
    bool isReporterReady = false, isUnavailableLogged = false;
};
