// Retries a failing task, with a delay before each attempt:
//
//     const auto order = [&life] { return SendOrder(life); };  // a task that throws when it fails
//     const auto delay = [](int tries) { return 2.0 * tries; };
//     const Receipt receipt = co_await RetryOnException<Receipt>(life, order, 5, delay);
//
// When the retries are used up it throws a RetryException with the exception of each attempt.
#pragma once

#include <algorithm>
#include <exception>
#include <functional>
#include <vector>

#include "base/core/error.h"
#include "base/tasks/task.h"

struct RetryException : Error {
    explicit RetryException(const std::vector<std::exception_ptr>& causes);
    std::vector<std::exception_ptr> Causes;  // one for each try
};

// Logs the exception being handled. Call it inside a catch block.
void ReportFailedTry(int tries, int retries);

template <class T>
Task<T> RetryOnException(Scope&, std::function<Task<T>()> operation, int retries,
                         std::function<double(int tries)> secondsBefore = {}) {
    retries = std::max(retries, 0);
    std::vector<std::exception_ptr> causes;
    for (int tries = 0; tries <= retries; ++tries) {
        if (secondsBefore) co_await Seconds(secondsBefore(tries), Time::Real);
        try {
            const Task<T> trial = operation();
            T result = co_await trial;
            if (trial.Status() == TaskStatus::Succeeded) co_return result;
            Fail("ended before it was done");
        } catch (...) {
            ReportFailedTry(tries, retries);
            causes.push_back(std::current_exception());
        }
    }
    throw RetryException(causes);
}
