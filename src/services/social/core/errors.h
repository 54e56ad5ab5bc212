// The exceptions of the social layer, and the callback through which its other operations report a failure.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/core/error.h"

namespace social {

struct OrrivantSocialException : Error {
    explicit OrrivantSocialException(const std::string& message, std::string inner = {})
        : Error(message), Inner(std::move(inner)) {}

    std::string Inner;  // the message of the failure that caused it
};

struct ConnectionException : OrrivantSocialException {
    using OrrivantSocialException::OrrivantSocialException;
};

// The chat itself reports its failures as events. This one is for callers who need the chat and cannot go on without
// it.
struct ChatOperationException : OrrivantSocialException {
    using OrrivantSocialException::OrrivantSocialException;
};

struct InboxOperationException : OrrivantSocialException {
    using OrrivantSocialException::OrrivantSocialException;
};

struct TeamOperationException : OrrivantSocialException {
    using OrrivantSocialException::OrrivantSocialException;

    // Filled if the server refused the request and the service passes that on.
    std::int64_t ErrorCode = 0, HttpStatus = 0;
    std::string Body;
};

// Every callback of the layer may be empty.
template <class... Args>
using Callback = std::function<void(const Args&...)>;
using OnError = Callback<std::string>;

template <class... Args, class... Given>
void Notify(const std::function<void(Args...)>& callback, const Given&... values) {
    if (callback) callback(values...);
}

}  // namespace social
