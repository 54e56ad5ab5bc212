/*
 * Sends the publisher's log lines to the game's log and to the crash reporter's breadcrumbs, and
 * holds crash keys until the reporter can take them. SetKey stores a key in the CrashContext in
 * either case. OnCrashReporterReady then replays the stored keys and sets isReporterReady, after
 * which SetKey also writes through. Breadcrumbs are not stored, so one added before the adapter is
 * available is lost.
 */
#include "services/publisher/orrivant_log.h"

#include <stdexcept>
#include <utility>

#include "base/core/enums.h"
#include "base/core/log.h"
#include "base/core/the.h"
#include "services/publisher/analytics_adapter.h"
#include "services/publisher/orrivant_core.h"

namespace {

const Logger logger{"Publisher"};
OrrivantLogLevel currentLogLevel = OrrivantLogLevel::Prod;

bool IsLoggingEnabled() { return currentLogLevel == OrrivantLogLevel::Debug; }

// Null until the crash reporter is ready.
OrrivantAnalyticsManager* ReadyReporter() {
    // Looked up anew at each call. A manager that is missing and one that is not yet available
    // give callers the same null.
    OrrivantAnalyticsManager* const adapter = Maybe<OrrivantAnalyticsManager>();
    return adapter && adapter->IsAvailable() ? adapter : nullptr;
}

// Whoever reads the push token in a log could send notifications to the player. It follows its name in requests, events
// and the stored queue alike, so each line ends with the name.
std::string_view WithoutPushToken(std::string_view message) {
    constexpr std::string_view Name = "device_token";
    const std::size_t at = message.find(Name);
    // Cuts after the first match, whatever follows it: "id=7&device_token=abc&x=1" becomes
    // "id=7&device_token". The result is a view into the caller's text, which must outlive it.
    return at == message.npos ? message : message.substr(0, at + Name.size());
}

// Does not cut the push token itself, so a caller that passes on foreign text must do that first,
// as Log and LogError do.
void AddBreadcrumb(std::string_view level, std::string_view filter, std::string_view message) {
    if (OrrivantAnalyticsManager* const reporter = ReadyReporter()) {
        Guarded(logger, "Failed to add breadcrumb",
                [&] { reporter->LogMessage(fmt::format("{}|{}|{}", level, filter, message)); });
    }
}

void WriteKeyToReporters(const std::string& key, const std::string& value) {
    OrrivantAnalyticsManager* const reporter = ReadyReporter();
    if (!reporter) return;
    Guarded(logger, fmt::format("[CrashContext] Failed to set crash key '{}'", key), [&] {
        reporter->SetCustomKey(key, value);
        if (key == "user_id") reporter->SetCrashUserId(value);
    });
}

}  // namespace

void OrrivantLog::UpdateLogLevel(OrrivantLogLevel level) {
    // The new level is in force before anything is written, so the check below goes by it: a
    // change to Debug is printed in the game's log, a change to Prod is not.
    const OrrivantLogLevel previous = std::exchange(currentLogLevel, level);
    if (level == previous) return;
    AddBreadcrumb("CONFIG", "OrrivantLog",
                  fmt::format("Log level updated from {} to: {}", NameOf(previous), NameOf(level)));
    if (IsLoggingEnabled()) logger.Info("<OrrivantLog> Logging level changed to: {}", NameOf(level));
}

void OrrivantLog::Log(std::string_view filter, std::string_view message) {
    message = WithoutPushToken(message);
    if (IsLoggingEnabled()) logger.Info("<{}> {}", filter, message);
    AddBreadcrumb("INFO", filter, message);
}

void OrrivantLog::LogError(std::string_view filter, std::string_view message, bool isCritical) {
    message = WithoutPushToken(message);
    if (IsLoggingEnabled()) logger.Error("<{}> {}", filter, message);
    AddBreadcrumb("ERROR", filter, message);
    // Does not depend on the log level, so critical errors are reported at Prod too. The message
    // is already cut, which keeps the token out of the exception as well.
    if (OrrivantAnalyticsManager* const reporter = ReadyReporter(); reporter && isCritical) {
        reporter->LogException(std::runtime_error(fmt::format("[{}] {}", filter, message)));
    }
}

void OrrivantLog::OnCrashReporterReady() {
    CrashContext* const context = Maybe<CrashContext>();
    // Returning without setting the flag leaves a later call free to do the work, while a call
    // after a successful one does nothing.
    if (!context || !ReadyReporter() || context->isReporterReady) return;
    // Comes before the flag is set: a key that reaches SetKey during this call is only stored, and
    // goes out once with the loop below.
    if (const OrrivantCore* const core = Maybe<OrrivantCore>()) core->SetCrashBaseline();
    context->isReporterReady = true;
    AddBreadcrumb("INIT", "OrrivantLog", fmt::format("Initialized with level: {}", NameOf(currentLogLevel)));
    for (const auto& [key, value] : context->keys) WriteKeyToReporters(key, value);
    AddBreadcrumb("INIT", "OrrivantLog", "Crash reporter ready");
}

void OrrivantLog::OnCrashReporterUnavailable(std::string_view reason) {
    CrashContext* const context = Maybe<CrashContext>();
    // The exchange runs only while the reporter is not ready. It yields false the first time, so
    // the warning appears once; without a context it appears at each call.
    if (context && (context->isReporterReady || std::exchange(context->isUnavailableLogged, true))) return;
    logger.Warn("[OrrivantLog] Crash reporter unavailable: {}", reason);
}

void CrashContext::SetKey(const std::string& key, const std::string& value) {
    CrashContext* const context = Maybe<CrashContext>();
    if (!context || key.empty()) return;
    const auto [entry, isNew] = context->keys.try_emplace(key, value);
    // Saves the reporter a repeated write: with "3" stored, another "3" ends here, while "4"
    // replaces it and goes on. A new key goes on even if its value is empty.
    if (!isNew && std::exchange(entry->second, value) == value) return;
    if (context->isReporterReady) WriteKeyToReporters(key, value);
}
