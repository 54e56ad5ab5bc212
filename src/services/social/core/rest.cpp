/*
 * Sends the requests of the social layer and reads their results. PostJson joins host, prefix and
 * endpoint path and hands the request to SendSigned, and OutcomeOf turns the response into a
 * completed, refused or failed outcome. Hosts and time-outs are looked up for each request, so a
 * changed setting applies to the next one. The stored-JSON helpers at the end work on the local
 * store alone.
 */
#include "services/social/core/rest.h"

#include "engine/network/encoding.h"
#include "engine/store/store.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant_core.h"
#include "services/social/core/social.h"

namespace social {
namespace {

using Host = std::string PublisherSettings::*;

// Takes pointers to members, so one rule serves the social, chat and live-ops hosts. Without a
// development host, the production host is used even in development.
std::string HostOfEnvironment(Host production, Host development) {
    const PublisherSettings& settings = The<OrrivantCore>().Settings();
    const bool usesTwin = !The<Social>().IsProductionEnvironment() && !(settings.*development).empty();
    return settings.*(usesTwin ? development : production);
}

int SecondsOf(TimeOutKey timeOut) {
    return timeOut.Key.empty() ? 0 : std::max(The<RemoteValues>().Get(timeOut.Key, timeOut.Default), 0);
}

// A blank body gives code 0 with "Error code is null", and an unreadable one gives code -1 with
// the first parse problem.
TournamentErrorResponse GetTournamentErrorResponse(std::string_view body) {
    std::optional<TournamentErrorResponse> error;
    if (Problems problems; !Trimmed(body).empty() && !ReadJson(body, error, problems)) {
        return {.ErrorCode = -1, .Message = "Error parsing response, error: " + problems.Lines().front()};
    }
    return error.value_or(TournamentErrorResponse{.Message = "Error code is null"});
}

}  // namespace

std::string SocialHost() {
    return HostOfEnvironment(&PublisherSettings::SocialHost, &PublisherSettings::SocialHostDev);
}
std::string ChatHost() { return HostOfEnvironment(&PublisherSettings::ChatHost, &PublisherSettings::ChatHostDev); }

std::string ReportURL() {
    const std::string host = HostOfEnvironment(&PublisherSettings::LiveOpsHost, &PublisherSettings::LiveOpsHostDev);
    return host.empty() ? "" : host + std::string(SocialConst::ReportURL);
}

// A refusal with code 12 and message "Full" gives "Error 12: Full". Other failures have no server
// code, so their message stands alone.
std::string Outcome::CodeAndMessage() const {
    return IsRefused ? fmt::format("Error {0}: {1}", ErrorCode, Message) : Message;
}

// Only an HTTP error status counts as refused and has its body parsed. A request that failed
// otherwise keeps the transport's message.
Outcome OutcomeOf(const PublisherResponse& response) {
    if (!response.IsHttpError) {
        return {.IsCompleted = !response.IsError(), .Status = response.ResponseCode, .Message = response.ErrorMessage};
    }
    const TournamentErrorResponse error = GetTournamentErrorResponse(response.Text);
    return {.IsRefused = true,
            .Status = response.ResponseCode,
            .ErrorCode = error.ErrorCode,
            .Message = error.Message,
            .Body = response.Text};
}

void FillCommonFields(BaseData& record) { The<OrrivantCore>().FillBaseData(record); }

// The overload follows the static type: a record passed as BaseData would get no RequestId.
void FillCommonFields(SocialBaseData& record) {
    The<OrrivantCore>().FillBaseData(record);
    record.RequestId = Timestamp();
}

Task<PublisherResponse> PostJson(Scope& scope, const SocialEndpoint& to, std::string body, std::string_view segment) {
    // libcurl would resolve the segments "." and "..", and so leave the path.
    const std::string escaped =
        segment == "." || segment == ".." ? ReplaceAll(std::string(segment), ".", "%2E") : EscapeUrl(segment);
    return SendSigned(scope,
                      {.Host = SocialHost(),
                       .Path = std::string(SocialConst::Api) + ReplaceFirst(to.Path, "*", escaped),
                       .Body = std::move(body),
                       .TimeOut = static_cast<float>(SecondsOf(to.TimeOut))},
                      The<OrrivantCore>().Settings());
}

// If the request throws, done is not called.
Task<> WhenAnswered(Scope&, Task<PublisherResponse> request, std::function<void(PublisherResponse)> done) {
    done(co_await request);
}

Task<bool> CheckHealth(Scope& scope, std::string tag, TimeOutKey timeOut, Callback<bool> onResult) {
    // Stays the result if there is no host, so the callback still hears of a failure.
    WebAnswer answer{.Error = "The service has no host."};
    if (const std::string host = SocialHost(); !host.empty()) {
        WebRequest request{.Url = host + "/", .TimeOut = SecondsOf(timeOut)};
        // Patience must not be shorter than the time-out: 10 with a time-out of 30 becomes 30.
        request.Patience = std::max(request.Patience, request.TimeOut);
        answer = co_await The<Network>().Ask(scope, std::move(request));
    }
    Notify(onResult, answer.Succeeded());
    if (answer.Succeeded()) {
        OrrivantLog::Log(tag, "Server is healthy: " + answer.Text);
    } else {
        OrrivantLog::LogError(tag, "Server health check failed: " + answer.Error);
    }
    co_return answer.Succeeded();
}

// False means either nothing stored or unreadable JSON, and only the latter is logged. The type
// must describe the object behind value, as the void pointer allows no check.
bool LoadStored(std::string_view key, const Type& type, void* value) {
    const std::string text = The<Store>().GetText(key);
    if (text.empty()) return false;
    Problems problems;
    if (ReadJson(text, type, value, problems)) return true;
    OrrivantLog::LogError("TournamentDataStoreInternalJson", problems.Lines().front());
    return false;
}

// An empty json would count as nothing stored when LoadStored reads it.
void SaveStored(std::string_view key, const std::string& json) { The<Store>().SetText(key, json); }

}  // namespace social
