// The log of the publisher's services, and the keys that they attach to crash reports.
#pragma once

#include <string>
#include <string_view>

enum class OrrivantLogLevel { Debug = 1, Prod = 2 };

// Lines reach the game's log only at the level Debug, which the remote value "orrivant_logs_enabled" turns on.
namespace OrrivantLog {
void UpdateLogLevel(OrrivantLogLevel level);
void Log(std::string_view filter, std::string_view message);
void LogError(std::string_view filter, std::string_view message);
}  // namespace OrrivantLog

namespace CrashContext {
void SetKey(const std::string& key, const std::string& value);
}
