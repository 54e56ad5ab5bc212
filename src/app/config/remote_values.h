// Remote configuration: text values by key that the publisher can change. They are applied to the configurations
// automatically, so use this class only for a key that belongs to no configuration.
#pragma once

#include "base/text/text.h"

#include <map>

class RemoteValues {
public:
    // Returns `missing` if the key is absent or cannot be parsed as T: Get("inbox_base_timeout", 30)
    template <class T>
    T Get(std::string_view key, T missing) const {
        if (const std::string* text = Find(key)) FromText(Trimmed(*text), missing);
        return missing;
    }
    std::string Get(std::string_view key, const char* missing) const {
        const std::string* text = Find(key);
        return text ? *text : missing;
    }
    const std::string* Find(std::string_view key) const;  // null if the key is absent

    void Set(std::string key, std::string text) { texts.insert_or_assign(std::move(key), std::move(text)); }

private:
    std::map<std::string, std::string, std::less<>> texts;
};

// Reads a JSON file that simulates the publisher's server: {"AdFreeSkips": 3, "LatestAppVersion": "1.2"}
RemoteValues ReadRemoteValues(const std::string& file);
