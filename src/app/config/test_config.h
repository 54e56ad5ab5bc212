// For tests: a configuration that the test may edit. Config<T>() returns it for as long as it lives.
#pragma once

#include "base/core/the.h"

template <class T>
struct TestConfig : T {
    explicit TestConfig(T values = {}) : T(std::move(values)) {}
    Provide<const T> Provider{*this};
};
