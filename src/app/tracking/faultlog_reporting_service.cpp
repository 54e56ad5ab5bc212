/*
 * Passes messages and exceptions to the crash reporter if there is one and it is collecting;
 * otherwise they are dropped. The map loading functions add a fixed key and go through the same
 * two calls.
 */
#include "app/tracking/faultlog_reporting_service.h"

#include <stdexcept>
#include <string>

#include "app/tracking/crash_reporter.h"
#include "base/core/log.h"
#include "base/core/the.h"

static const Logger logger{"Faultlog"};

static CrashReporter* CollectingReporter() {
    CrashReporter* reporter = Maybe<CrashReporter>();
    return reporter && reporter->IsCollectionEnabled() ? reporter : nullptr;
}

void FaultlogReportingService::Log(std::string_view logKey, std::string_view message) {
    if (CrashReporter* reporter = CollectingReporter()) reporter->Log(std::string(logKey).append(message));
}

void FaultlogReportingService::LogException(const std::exception& exception) {
    if (CrashReporter* reporter = CollectingReporter()) reporter->LogException(exception.what());
}

void FaultlogReportingService::LogMapLoadingIssue(std::string_view message, bool isLogOnDebugConsole) {
    Log(MapLoadingIssueKey, message);
    // Independent of the reporter, so the line is logged even when nothing is collected.
    if (isLogOnDebugConsole) logger.Debug("{}{}", MapLoadingIssueKey, message);
}

void FaultlogReportingService::LogMapLoadingCustomException() {
    LogException(std::runtime_error(std::string(MapLoadingIssueKey)));
}

void FaultlogReportingService::ActivateLogs() {
    // Does not ask whether collection is on, unlike the calls above.
    if (CrashReporter* reporter = Maybe<CrashReporter>()) reporter->EnableDebugLog();
}
