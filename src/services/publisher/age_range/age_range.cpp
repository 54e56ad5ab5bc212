/*
 * Turns the platform's answers about the player's age band into events, a kept result and data for
 * the backend. An answer enters through a bridge callback, is checked, and leaves through
 * OnAgeRangeReceived or OnAgeRangeError. The manager listens to both signals itself and so learns
 * that the request is done. An iOS answer of "notAvailable" also starts a cooldown, held in memory
 * and in a file so that it survives a restart. The two conversion functions at namespace level
 * work on the JSON alone and use no state of the manager.
 */
#include "services/publisher/age_range/age_range.h"

#include <nlohmann/json.hpp>

#include "app/config/remote_values.h"
#include "base/records/json.h"
#include "base/text/true_or_false.h"
#include "engine/store/store.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/platform_bridge.h"

namespace {

using Json = nlohmann::ordered_json;

constexpr std::string_view Filter = "AGE_RANGE", CooldownFile = "AGE_RANGE_UNAVAILABLE_COOLDOWN";
// 64 bits are needed: 30 days are 2,592,000,000 milliseconds, more than a 32-bit int can hold.
constexpr std::int64_t MillisecondsPerDay = 86'400'000;
constexpr const char *EmptyResult = "Empty age range result", *InvalidData = "Invalid age range data";

// Of the answers, only what the events report. A missing bound is reported as 0.
struct AgeRangeData {
    int LowerBound = 0, UpperBound = 0;
};
template <class F>
void Fields(F& f, AgeRangeData& r) {
    f("lowerBound", r.LowerBound);
    f("upperBound", r.UpperBound);
}

// Error is a plain string, so an absent error and an empty one look the same here.
// OniOSAgeRangeResult therefore searches the JSON itself.
struct AgeRangeIOSResult {
    std::string Response, Error, ErrorType;
    AgeRangeData Range;
};
template <class F>
void Fields(F& f, AgeRangeIOSResult& r) {
    f("response", r.Response);
    f("range", r.Range);
    f("error", r.Error);
    f("errorType", r.ErrorType);
}

struct AgeRangeAndroidResult {
    std::string UserStatus;
    int AgeLower = 0, AgeUpper = 0;
    std::optional<std::string> Error;
};
template <class F>
void Fields(F& f, AgeRangeAndroidResult& r) {
    f("userStatus", r.UserStatus);
    f("ageLower", r.AgeLower);
    f("ageUpper", r.AgeUpper);
    f("error", r.Error);
}

// Exceptions are turned off. Unreadable text gives a discarded value, for which contains() and
// is_object() are false, so callers need no separate check.
Json Parse(std::string_view json) { return Json::parse(json, nullptr, false); }

// Copies those of the members that are present, with their names in snake case.
Json InSnakeCase(const Json& from, std::initializer_list<const char*> members) {
    Json to = Json::object();
    for (const char* const member : members) {
        // The test must come first, because [] on a const object requires the key to exist.
        if (from.contains(member)) to[UnderscoreCase(member)] = from[member];
    }
    return to;
}

// Only the start of a cooldown is stored, so a new remote value lengthens or shortens one that is
// already running.
int GetUnavailableCooldownDays() { return The<RemoteValues>().Get("age_range_unavailable_cooldown_days", 30); }

void SendAgeRangeData(const Params& parameters) {
    Orrivant::Event("age_range_data", -1, parameters);
    OrrivantLog::Log(Filter, "Age range received: " + parameters.ToString());
}

}  // namespace

AgeRangeManager::AgeRangeManager(OrrivantAndroid& bridge) {
    bridge.Callback("OniOSAgeRangeResult").Connect(life, [this](const std::string& json) {
        OniOSAgeRangeResult(json);
    });
    bridge.Callback("OnAndroidAgeRangeResult").Connect(life, [this](const std::string& json) {
        OnAndroidAgeRangeResult(json);
    });
    // Whichever platform answers, the kept result is updated through these two connections.
    OnAgeRangeReceived.Connect(life, [this](const std::string& json) { OnAgeRangeReceivedForInit(json); });
    OnAgeRangeError.Connect(life, [this](const std::string& error) { OnAgeRangeErrorForInit(error); });
    bridge.Callback("OnAgeRangeResult");  // the plugin may call it, but it has no effect

    const std::optional<std::string> text = The<Store>().ReadFile(CooldownFile);
    // Restores a running cooldown. A file that holds no number, or one that is not above 0, is
    // deleted; without a file there is no cooldown.
    if (std::int64_t start = 0; text && FromText(Trimmed(*text), start) && start > 0) {
        cooldownStart = start;
    } else if (text) {
        DeleteUnavailableCooldown();
    }
}

// Only reports the state of the API. It raises no signal, so IsRequestDone() does not change.
void AgeRangeManager::RequestAgeRange() const {
    Orrivant::Event("age_api_available", -1, Params().Set("api_available", TrueOrFalse(IsApiAvailable())));
    OrrivantLog::LogError(Filter, "API is not available");
}

// --- Answers

void AgeRangeManager::ReportError(const std::string& message) {
    OrrivantLog::LogError(Filter, message);
    OnAgeRangeError.Raise(message);
}

void AgeRangeManager::OniOSAgeRangeResult(const std::string& json) {
    if (json.empty()) return ReportError(EmptyResult);
    AgeRangeIOSResult result;
    Problems problems;
    ReadJson(json, result, problems);

    // Any "error" member counts, even an empty one. This comes before the check of `problems`, so
    // that the platform's own error is passed on and not replaced by InvalidData.
    if (Parse(json).contains("error")) {
        // Other error types leave the cooldown as it is.
        if (result.ErrorType == "notAvailable") StartUnavailableCooldown();
        const std::string type = result.ErrorType.empty() ? "" : ", errorType: " + result.ErrorType;
        OrrivantLog::LogError(Filter, "Error: " + result.Error + type);
        return OnAgeRangeError.Raise(result.Error);
    }
    if (problems.Any() || result.Response.empty()) return ReportError(InvalidData);
    SendAgeRangeData(Params()
                         .Set("response", result.Response)
                         .Set("lower_bound", result.Range.LowerBound)
                         .Set("upper_bound", result.Range.UpperBound));
    OnAgeRangeReceived.Raise(json);
}

void AgeRangeManager::OnAndroidAgeRangeResult(const std::string& json) {
    if (json.empty()) return ReportError(EmptyResult);
    OrrivantLog::Log(Filter, "Received result: " + json);
    AgeRangeAndroidResult result;
    if (Problems problems; !ReadJson(json, result, problems)) return ReportError(InvalidData);

    if (result.Error) {
        OrrivantLog::LogError(Filter, "Error: " + *result.Error);
        return OnAgeRangeError.Raise(*result.Error);
    }
    // An error member that was read as no value, or a missing user status, ends here without a
    // signal: no event is sent and no result is kept.
    if (Parse(json).contains("error") || result.UserStatus.empty()) return;
    SendAgeRangeData(Params()
                         .Set("user_status", result.UserStatus)
                         .Set("age_lower", result.AgeLower)
                         .Set("age_upper", result.AgeUpper));
    OnAgeRangeReceived.Raise(json);
}

void AgeRangeManager::OnAgeRangeReceivedForInit(const std::string& ageRange) {
    lastAgeRangeResult = ageRange;
    ageRangeRequestDone = true;
}

void AgeRangeManager::OnAgeRangeErrorForInit(const std::string& error) {
    // An earlier result does not outlive a later error: LastResult() is then empty although
    // IsRequestDone() is true.
    lastAgeRangeResult.reset();
    ageRangeRequestDone = true;
    Orrivant::Event("age_range_error", -1, Params().Set("error", error));
}

RawJson IosAgeRangeToBackendFormat(std::string_view json) {
    const Json answer = Parse(json);
    if (!answer.is_object()) return {};
    Json form = InSnakeCase(answer, {"response"});
    // The range stays a nested object with its own renamed members: a lowerBound of 13 becomes
    // lower_bound 13 inside "range". A range that is not an object is left out.
    if (answer.contains("range") && answer["range"].is_object()) {
        form["range"] = InSnakeCase(answer["range"], {"lowerBound", "upperBound", "ageRangeDeclaration",
                                                      "activeParentalControls", "parentalControlsRawValue"});
    }
    return {form.dump()};
}

RawJson AndroidAgeRangeToBackendFormat(std::string_view json) {
    const Json answer = Parse(json);
    // Unlike the iOS conversion, this one gives nothing for an answer that has an error.
    if (!answer.is_object() || answer.contains("error")) return {};
    return {InSnakeCase(answer, {"userStatus", "ageLower", "ageUpper", "installId", "mostRecentApprovalDate"}).dump()};
}

// --- The cooldown

void AgeRangeManager::SetCooldownStart(std::int64_t start) {
    // Memory and file change together, here and in DeleteUnavailableCooldown, so a restart finds
    // the same state.
    cooldownStart = start;
    The<Store>().WriteFile(CooldownFile, ToText(start));
}

void AgeRangeManager::DeleteUnavailableCooldown() {
    cooldownStart.reset();
    The<Store>().DeleteFile(CooldownFile);
}

void AgeRangeManager::StartUnavailableCooldown() {
    const int days = GetUnavailableCooldownDays();
    // A remote value below 1 switches the cooldown off and also removes one that was stored
    // before.
    if (days < 1) {
        DeleteUnavailableCooldown();
        return OrrivantLog::Log(
            Filter, fmt::format("Age Range unavailable cooldown skipped because remote config value is {}", days));
    }
    SetCooldownStart(Timestamp());
    OrrivantLog::Log(Filter,
                     fmt::format("Age Range unavailable cooldown started. days={}, start={}", days, Timestamp()));
}

bool AgeRangeManager::IsUnavailableCooldownActive() {
    if (!cooldownStart) return false;
    const std::int64_t now = Timestamp();
    // A start ahead of the clock would stretch the wait beyond the configured days. Counting again
    // from now limits it to that number.
    if (*cooldownStart > now) {
        OrrivantLog::Log(Filter, fmt::format("Age Range unavailable cooldown start is in the future ({} > {}). "
                                             "Resetting start to now for device clock manipulation",
                                             *cooldownStart, now));
        SetCooldownStart(now);
    }
    // With 30 days the cooldown is over exactly 30 days after its start. The first call after that
    // also deletes it, which is why this query is not const.
    if (now < *cooldownStart + GetUnavailableCooldownDays() * MillisecondsPerDay) return true;
    DeleteUnavailableCooldown();
    return false;
}

void AgeRangeManager::SendAgeRangeSkippedEvent() const {
    const int days = GetUnavailableCooldownDays();
    // Counting the whole days that have passed rounds the remaining ones up.
    const std::int64_t passed = cooldownStart ? std::max<std::int64_t>(Timestamp() - *cooldownStart, 0) : 0;
    // With 30 days and 2.5 of them gone, 2 whole days are subtracted and 28 are reported. The
    // result does not fall below 0, and is 0 without a cooldown.
    const auto remainingDays =
        static_cast<int>(cooldownStart ? std::max<std::int64_t>(days - passed / MillisecondsPerDay, 0) : 0);
    Orrivant::Event("age_range_skipped", -1, Params().Set("cooldown_days", days).Set("remaining_days", remainingDays));
    OrrivantLog::Log(
        Filter, fmt::format("Age Range skipped due to unavailable cooldown. days={}, remaining_days={}, start={}", days,
                            remainingDays, cooldownStart.value_or(0)));
}
