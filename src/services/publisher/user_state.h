// A few named integers that the game chooses and that travel with every publisher event.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/containers/ordered_map.h"

class UserStateManager {
public:
    static constexpr std::size_t MaxFields = 16, MaxKeyLength = 40;

    UserStateManager();  // reads the store

    void Set(const std::string& key, int value);  // a key beyond the limits is logged and refused
    void Remove(const std::string& key);
    void Clear();

    const std::optional<std::string>& GetUserStateJson() const { return cachedJson; }  // nothing while it is empty

private:
    void SaveUserState();

    OrderedMap<std::string, int> items;
    std::optional<std::string> cachedJson;
};

namespace Orrivant {
void SetUserState(const std::string& key, int value);
void RemoveUserStateField(const std::string& key);
void ClearUserState();
}  // namespace Orrivant
