// Signed requests to the publisher's servers. Most callers use OrrivantCore::Post or AddToQueue instead, which fill
// and wrap the record.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/records/json.h"
#include "base/tasks/task.h"
#include "engine/network/network.h"
#include "services/publisher/publisher_settings.h"

struct SignedRequest {
    std::string Host, Path;  // without a host the service is off, and the request fails at once
    std::string Body;        // a request without a body is a GET
    bool IsPut = false;
    float TimeOut = 0;      // seconds of game time; 0: until the network gives up
    std::string EventType;  // shown in the journal
};

// How a request ended. A default one stands for a request whose scope has ended.
struct PublisherResponse {
    int ResponseCode = 0;      // 0: no answer
    std::string ErrorMessage;  // empty if the server answered with a status below 400
    bool IsNetworkError = false, IsHttpError = false;
    std::string Text;  // the body, also that of an error

    bool IsError() const { return ResponseCode == 0 || !ErrorMessage.empty(); }
};

template <class T>
struct GenericResponse : PublisherResponse {
    std::optional<T> Data;  // absent after an error and for an empty body
};

// Logs the values that were not read. Returns false if the body is no JSON.
bool IsReadInPart(const std::string& body, const Problems& problems);

// A body that is no T makes the response an error. Where T::TakesParts, only the wrong fields keep their defaults.
template <class T>
GenericResponse<T> ParseResponse(PublisherResponse response) {
    GenericResponse<T> parsed{std::move(response)};
    if (parsed.IsError() || Trimmed(parsed.Text).empty()) return parsed;
    Problems problems;
    if (!ReadJson(parsed.Text, parsed.Data, problems)) {
        if constexpr (requires { T::TakesParts; }) {
            if (parsed.Data && IsReadInPart(parsed.Text, problems)) return parsed;
        }
        parsed.Data.reset();
        parsed.ErrorMessage = problems.Lines().front();
    }
    return parsed;
}

std::string SignString(std::string_view data, std::string_view secretKey);  // HMAC-SHA-256 in lower-case hex

WebRequest CreateRequest(SignedRequest request, const PublisherSettings& credentials);

// Sends the request once and writes the outcome to the journal.
Task<PublisherResponse> SendSigned(Scope& scope, SignedRequest request, const PublisherSettings& credentials);
