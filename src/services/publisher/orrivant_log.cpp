#include "services/publisher/orrivant_log.h"

#include <map>

#include "base/core/log.h"

namespace {

const Logger logger{"Publisher"};
OrrivantLogLevel currentLogLevel = OrrivantLogLevel::Prod;
std::map<std::string, std::string> crashKeys;

}  // namespace

void OrrivantLog::UpdateLogLevel(OrrivantLogLevel level) { currentLogLevel = level; }

void OrrivantLog::Log(std::string_view filter, std::string_view message) {
    if (currentLogLevel == OrrivantLogLevel::Debug) logger.Info("<{}> {}", filter, message);
}

void OrrivantLog::LogError(std::string_view filter, std::string_view message) {
    if (currentLogLevel == OrrivantLogLevel::Debug) logger.Error("<{}> {}", filter, message);
}

void CrashContext::SetKey(const std::string& key, const std::string& value) {
    if (!key.empty()) crashKeys[key] = value;
}
