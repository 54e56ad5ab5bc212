// Requests to the social proxy. Post sends a record, and Read turns the response into a value, a refusal or an error:
//
//     const auto result = Read<Player>(co_await Post(Life, SocialConst::PlayerEp, PlayerRequest{}));
//
// The areas that report through callbacks use Call instead.
#pragma once

#include <concepts>
#include <optional>
#include <string>

#include "services/publisher/publisher_settings.h"
#include "services/publisher/transport.h"
#include "services/social/core/base_records.h"
#include "services/social/core/endpoints.h"
#include "services/social/core/errors.h"

namespace social {

// The address of a host in the current environment; empty if publisher.json names none.
std::string SocialHost();
std::string ChatHost();
std::string ReportURL();  // the social page of the live-ops host

// How a request ended, apart from its value.
struct Outcome {
    // Status 200 or 201 with a body that is empty or could be read.
    bool Succeeded() const { return IsCompleted && (Status == 200 || Status == 201); }
    std::string CodeAndMessage() const;  // "Error 12: gone" for a refusal, else the message

    bool IsCompleted = false;  // a status below 400 with a body that is empty or could be read
    bool IsRefused = false;    // a status of 400 or more
    int Status = 0;
    std::int64_t ErrorCode = 0;  // of a refusal
    std::string Message;         // the server's for a refusal, else the transport's or the reader's
    std::string Body;            // of a refusal
};
Outcome OutcomeOf(const PublisherResponse& response);

template <class T>
struct Result : Outcome {
    std::optional<T> Data;  // absent for an empty body
};

template <class T>
Result<T> Read(PublisherResponse response) {
    GenericResponse<T> parsed = ParseResponse<T>(std::move(response));
    return {OutcomeOf(parsed), std::move(parsed.Data)};
}

void FillCommonFields(BaseData& record);
void FillCommonFields(SocialBaseData& record);
Task<PublisherResponse> PostJson(Scope& scope, const SocialEndpoint& to, std::string body, std::string_view segment);

// Fills the record's common fields, if it has them, and sends it once. `segment` takes the place of the * in the path.
template <class Request>
Task<PublisherResponse> Post(Scope& scope, const SocialEndpoint& to, Request record, std::string_view segment = {}) {
    if constexpr (std::derived_from<Request, BaseData>) FillCommonFields(record);
    return PostJson(scope, to, WriteJson(record), segment);
}

// Calls `done` once with the response, unless the scope ends first.
Task<> WhenAnswered(Scope& scope, Task<PublisherResponse> request, std::function<void(PublisherResponse)> done);

template <class T, class Request>
void Call(Scope& scope, const SocialEndpoint& to, Request record, std::function<void(Result<T>)> done,
          std::string_view segment = {}) {
    WhenAnswered(scope, Post(scope, to, std::move(record), segment),
                 [done = std::move(done)](PublisherResponse response) { done(Read<T>(std::move(response))); })
        .Forget();
}

// The rule of the callback style: the status 201 brings no data, even with a body.
template <class T>
std::optional<T> DataOf(Result<T> result) {
    return result.Status == 200 ? std::move(result.Data) : std::nullopt;
}

// Stands for the error text where an answer lacks the record that its caller needs.
constexpr const char* MissingRecord = "The response holds no record.";

// An unsigned GET of the social host. It logs its outcome under the tag, after it has called `onResult`.
Task<bool> CheckHealth(Scope& scope, std::string tag, TimeOutKey timeOut, Callback<bool> onResult = {});

// Reads a record from the store. Nothing if it is absent or cannot be read, which is logged.
bool LoadStored(std::string_view key, const Type& type, void* value);
void SaveStored(std::string_view key, const std::string& json);  // does not flush

template <class T>
std::optional<T> Load(std::string_view key) {
    std::optional<T> record;
    return LoadStored(key, TypeOf<std::optional<T>>(), &record) ? record : std::nullopt;
}

}  // namespace social
