/*
 * Signs a request, sends it, waits for its end and turns the outcome into a PublisherResponse.
 * SendSigned drives this: CreateRequest builds the web request, ResponseOf translates the answer,
 * and the log and the journal record the result. Failures come back as responses with an error
 * message, so a caller tests IsError.
 */
#include "services/publisher/transport.h"

#include "base/core/log.h"
#include "engine/device/journal.h"
#include "engine/network/encoding.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant_log.h"

static const Logger logger{"Publisher"};

namespace {

// An answer that is not done means that SendSigned stopped waiting. It gets code 0 and neither
// error flag, which sets a time-out apart from a lost connection. An error status keeps its code
// and text for the caller.
PublisherResponse ResponseOf(const WebAnswer& answer) {
    if (!answer.IsDone()) return {.ErrorMessage = "Request timed out."};
    const bool isNetworkError = answer.Result == WebResult::ConnectionError;
    return {.ResponseCode = isNetworkError ? 0 : answer.Status,
            .ErrorMessage = answer.Succeeded() ? "" : "Request Error",
            .IsNetworkError = isNetworkError,
            .IsHttpError = answer.Result == WebResult::ProtocolError,
            .Text = answer.Text};
}

void LogRequest(std::string_view url, std::string_view body, const PublisherResponse& response) {
    OrrivantLog::Log("WEB_REQUEST", fmt::format("URL: {}", url));
    OrrivantLog::Log("WEB_REQUEST", fmt::format("BODY:{}", body));
    OrrivantLog::Log("WEB_REQUEST", fmt::format("RES CODE:{}", response.ResponseCode));
    OrrivantLog::Log("WEB_REQUEST", fmt::format("RES BODY:{}", response.Text));
}

}  // namespace

bool IsReadInPart(const std::string& body, const Problems& problems) {
    RawJson any;
    // Reading into RawJson asks for no particular fields, so a failure here means that the body is
    // no JSON at all. Otherwise the problems of the caller's typed read are logged, and the partly
    // filled record can be kept.
    if (Problems ignored; !ReadJson(body, any, ignored)) return false;
    for (const std::string& line : problems.Lines()) logger.Warn("the server sent a value that is ignored: {}", line);
    return true;
}

std::string SignString(std::string_view data, std::string_view secretKey) { return Hex(HmacSha256(secretKey, data)); }

WebRequest CreateRequest(SignedRequest request, const PublisherSettings& credentials) {
    // IsPut wins even over an empty body.
    const char* const method = request.IsPut ? "PUT" : request.Body.empty() ? "GET" : "POST";
    // Braced initializers run in order, so the signature is computed from the body before the body
    // is moved away. Patience is rounded up past the time-out: 45.5 seconds ask for at least 46.
    // The cap of 86400 keeps the conversion to int in range.
    return {.Url = request.Host + request.Path,
            .Method = method,
            .Headers = {{"Content-Type", "application/json"},
                        {"Content-Encoding", "gzip"},  // the servers expect it, although the body is plain
                        {"Authorization", SignString(request.Body, credentials.GameSecret)},
                        {"GameID", credentials.GameId}},
            .Body = std::move(request.Body),
            // The network must not give up before a longer time-out has passed.
            .Patience = std::max(WebRequest().Patience, static_cast<int>(std::min(request.TimeOut, 86400.0f)) + 1)};
}

Task<PublisherResponse> SendSigned(Scope&, SignedRequest request, const PublisherSettings& credentials) {
    // Returns before anything is logged or written to the journal.
    if (request.Host.empty()) co_return PublisherResponse{.ErrorMessage = "The service has no host."};

    // Stands as the result when there is no connection; the network is then not asked.
    PublisherResponse response{.ErrorMessage = "Request Error", .IsNetworkError = true};
    if (IsConnected()) {
        // CreateRequest gets a copy, since the request is still needed for the log. The
        // credentials are a reference and are not used after the wait below.
        const std::shared_ptr<const WebAnswer> answer = The<Network>().Send(CreateRequest(request, credentials));
        const double deadline = The<Clock>().Time() + request.TimeOut;
        // With a TimeOut of 0 only the network can end the wait.
        co_await Until([&] { return answer->IsDone() || (request.TimeOut > 0 && The<Clock>().Time() > deadline); });
        response = ResponseOf(*answer);
    }

    LogRequest(request.Host + request.Path, request.Body, response);
    The<Journal>().Write("publisher: {} {}{}{}", request.Path, response.ResponseCode,
                         request.EventType.empty() ? "" : " ", request.EventType);
    co_return response;
}
