// Part of a message that is read later, or never: any JSON value as its text.
#pragma once

#include <string>

struct RawJson {
    std::string Text;  // empty: there was none

    friend bool operator==(const RawJson&, const RawJson&) = default;
};
