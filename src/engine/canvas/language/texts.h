// The interface to translations. A higher layer implements it; without one, the keys themselves are shown.
#pragma once

#include <string>
#include <string_view>

class Texts {
public:
    virtual ~Texts() = default;

    // Null when no table has the key.
    virtual const std::string* Find(std::string_view key) const = 0;
};
