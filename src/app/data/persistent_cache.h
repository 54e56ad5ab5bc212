// Keeps the values that `Persistent::operator[]` returns, so that the key for each id is built only once. It is meant
// for values that are read or written every second, where building the key would allocate in a resting frame.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "app/data/persistent.h"

template <class T>
class PersistentCache {
public:
    explicit PersistentCache(const Persistent<T>& pattern) : pattern(pattern) {}

    const Persistent<T>& operator[](std::string_view id) {
        const auto found = byId.find(id);
        return found != byId.end() ? found->second : byId.emplace(id, pattern[id]).first->second;
    }

private:
    const Persistent<T>& pattern;
    std::map<std::string, Persistent<T>, std::less<>> byId;
};
