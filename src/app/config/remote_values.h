// Values the publisher changes from afar, as texts by key. They reach the configurations by themselves; only who needs
// a key that no configuration has asks here.
#pragma once

#include "base/text/text.h"

#include <map>

class RemoteValues {
public:
    // Answered with `missing` where there is none of that kind: Get("inbox_base_timeout", 30)
    template <class T>
    T Get(std::string_view key, T missing) const {
        if (const std::string* text = Find(key)) FromText(Trimmed(*text), missing);
        return missing;
    }
    std::string Get(std::string_view key, const char* missing) const {
        const std::string* text = Find(key);
        return text ? *text : missing;
    }
    const std::string* Find(std::string_view key) const;  // null where there is none

    void Set(std::string key, std::string text) { texts.insert_or_assign(std::move(key), std::move(text)); }

private:
    std::map<std::string, std::string, std::less<>> texts;
};

// Stands in for the publisher's server: {"AdFreeSkips": 3, "LatestAppVersion": "1.2"}
RemoteValues ReadRemoteValues(const std::string& file);
