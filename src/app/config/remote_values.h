// Remote configuration: text values by key that the publisher can change. They are applied to the configurations
// automatically, so use this class only for a key that belongs to no configuration.
#pragma once

#include "base/text/text.h"

#include <map>

class RemoteValues {
public:
    using Texts = std::map<std::string, std::string, std::less<>>;

    // Returns `missing` if the key is absent or cannot be parsed as T: Get("inbox_base_timeout", 30)
    template <class T>
    T Get(std::string_view key, T missing) const {
        const std::string* text = Find(key);
        if (!text) return missing;
        if constexpr (std::is_floating_point_v<T>) {
            FromText(PlainNumber(*text), missing);
        } else {
            FromText(Trimmed(*text), missing);
        }
        return missing;
    }
    std::string Get(std::string_view key, const char* missing) const {
        const std::string* text = Find(key);
        return text ? *text : missing;
    }
    const std::string* Find(std::string_view key) const;  // null if the key is absent
    Texts All() const;

    // Loads a configuration in the server's form on top of what is there: {"tag": "A", "data": {"keys": [...],
    // "values": [...]}}. Returns false if the text is empty or malformed; the pairs before a missing value are kept.
    bool Init(std::string_view json);

    // A local value, which wins over the server's.
    void Set(std::string key, std::string text) { local.insert_or_assign(std::move(key), std::move(text)); }

    const std::string& Tag() const { return tag; }  // of the player's segment
    bool IsFirstOpen = false;

    static std::string PlainNumber(std::string_view text);  // "(1,234.5)" becomes "-1234.5"

private:
    Texts local, fromServer;
    std::string tag = "NOT_TAGGED";
};

// Reads a JSON file of local values: {"AdFreeSkips": 3, "LatestAppVersion": "1.2"}
RemoteValues ReadRemoteValues(const std::string& file);
