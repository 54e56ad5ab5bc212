// The platform's crash reporter. The game reports through faultlog_reporting_service.h.
#pragma once

#include <string_view>

class CrashReporter {
public:
    virtual ~CrashReporter() = default;

    // While collection is off, nothing leaves the device. It follows the player's consent.
    virtual void SetCollectionEnabled(bool enabled) = 0;
    virtual bool IsCollectionEnabled() const = 0;

    virtual void EnableDebugLog() = 0;  // the reporter's own diagnostics

    virtual void SetUserId(std::string_view id) = 0;
    virtual void SetCustomKey(std::string_view key, std::string_view value) = 0;  // is sent with every report
    virtual void Log(std::string_view line) = 0;              // is sent along with the next exception or crash
    virtual void LogException(std::string_view message) = 0;  // a non-fatal exception
};
