// Tells the developers about failures that the game survives. Without a crash reporter, nothing is sent.
#pragma once

#include <exception>
#include <string_view>

namespace FaultlogReportingService {

constexpr std::string_view MapLoadingIssueKey = "[MapLoading] : ";

void Log(std::string_view logKey, std::string_view message);
void LogException(const std::exception& exception);

// Records a step of loading a map, so that a later exception shows how far the load came.
void LogMapLoadingIssue(std::string_view message, bool isLogOnDebugConsole = true);
void LogMapLoadingCustomException();

// Makes the crash reporter log what it does, for finding out why reports do not arrive.
void ActivateLogs();

}  // namespace FaultlogReportingService
