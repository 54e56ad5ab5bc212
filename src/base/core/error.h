// The exceptions for programming errors. Broken content and failed requests are reported instead, and expected
// failures, such as too few coins, are return values.
#pragma once

#include <fmt/core.h>

#include <stdexcept>
#include <string>

class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct ArgumentError : Error {
    using Error::Error;
};
struct OutOfRange : Error {
    using Error::Error;
};
struct KeyNotFound : Error {
    using Error::Error;
};
struct DuplicateKey : Error {
    using Error::Error;
};
struct InvalidOperation : Error {
    using Error::Error;
};
struct TimeOut : Error {
    using Error::Error;
};

// Fail<OutOfRange>("level {} of {}", index, count)
template <class E = InvalidOperation, class... Args>
[[noreturn]] void Fail(fmt::format_string<Args...> text, Args&&... args) {
    throw E(fmt::format(text, std::forward<Args>(args)...));
}
