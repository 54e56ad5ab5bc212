// Texts in the player's language, by key. The layer above has the tables; without them a key shows itself.
#pragma once

#include <string>
#include <string_view>

class Texts {
public:
    virtual ~Texts() = default;

    // Null when no table has the key.
    virtual const std::string* Find(std::string_view key) const = 0;
};
