// How the facades of teams and inbox treat a failure of the service below them.
#pragma once

#include <string>

#include "base/tasks/task.h"
#include "services/publisher/orrivant_log.h"

namespace social {

// The failure's message follows the text in the log.
struct FailurePolicy {
    std::string_view Tag;
    std::string LogText;
    bool FailsAgain = false;  // else the result is T{}
};

template <class T>
Task<T> Logged(Scope&, Task<T> operation, FailurePolicy policy) {
    try {
        co_return co_await operation;
    } catch (const std::exception& error) {
        OrrivantLog::LogError(policy.Tag, policy.LogText + error.what());
        if (policy.FailsAgain) throw;
    }
    co_return T{};
}

}  // namespace social
