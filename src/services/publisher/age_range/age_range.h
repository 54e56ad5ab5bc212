// The age band that the phone's platform reports for the player. Its answers come by the platform callbacks
// "OniOSAgeRangeResult" and "OnAndroidAgeRangeResult", and become publisher events.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/records/raw_json.h"
#include "base/tasks/signal.h"

class OrrivantAndroid;

class AgeRangeManager {
public:
    explicit AgeRangeManager(OrrivantAndroid& bridge);

    static bool IsApiAvailable() { return false; }
    void RequestAgeRange() const;

    Signal<const std::string&> OnAgeRangeReceived;  // with the platform's JSON
    Signal<const std::string&> OnAgeRangeError;

    bool IsRequestDone() const { return ageRangeRequestDone; }  // with a result or an error
    const std::optional<std::string>& LastResult() const { return lastAgeRangeResult; }

    // After the platform has said that the service is unavailable, it is not to be asked for some days.
    void StartUnavailableCooldown();
    bool IsUnavailableCooldownActive();
    void DeleteUnavailableCooldown();
    void SendAgeRangeSkippedEvent() const;

private:
    void OnAgeRangeReceivedForInit(const std::string& ageRange);
    void OnAgeRangeErrorForInit(const std::string& error);
    void OniOSAgeRangeResult(const std::string& json);
    void OnAndroidAgeRangeResult(const std::string& json);
    void ReportError(const std::string& message);
    void SetCooldownStart(std::int64_t start);

    std::optional<std::int64_t> cooldownStart;
    bool ageRangeRequestDone = false;
    std::optional<std::string> lastAgeRangeResult;
    Scope life{"age range"};
};

// An answer in the form that the open request has for it. Empty if there is nothing to send.
RawJson IosAgeRangeToBackendFormat(std::string_view json);
RawJson AndroidAgeRangeToBackendFormat(std::string_view json);
