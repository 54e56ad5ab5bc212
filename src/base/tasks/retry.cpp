/*
 * Turns the exceptions of failed tries into text, for the warning after each try and for the final
 * error that lists them all.
 */
#include "base/tasks/retry.h"

#include <fmt/format.h>

#include "base/core/log.h"

static const Logger logger{"Retry"};

static std::string TextOf(const std::exception_ptr& cause) {
    try {
        // An exception_ptr gives no access to what it holds, so it is thrown again and caught by
        // type; it must not be null.
        std::rethrow_exception(cause);
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "no reason";
    }
}

static std::string TextOf(const std::vector<std::exception_ptr>& causes) {
    std::string text = fmt::format("Error after {} tries.", causes.size());
    for (const std::exception_ptr& cause : causes) text += "\n  " + TextOf(cause);
    return text;
}

RetryException::RetryException(const std::vector<std::exception_ptr>& causes) : Error(TextOf(causes)), Causes(causes) {}

void ReportFailedTry(int tries, int retries) {
    logger.Warn("{}. Current try: {}. Will retry until: {}", TextOf(std::current_exception()), tries, retries);
}
