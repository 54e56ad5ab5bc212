/*
 * Keeps the user state in memory, as cached JSON and in the store. The constructor loads it, and
 * Set, Remove and Clear end in SaveUserState when they change it, which keeps the three in step.
 * The functions of Orrivant forward to the one shared manager.
 */
#include "services/publisher/user_state.h"

#include <algorithm>

#include "base/core/log.h"
#include "base/records/json.h"
#include "base/text/utf8.h"
#include "engine/store/store.h"

static const Logger logger{"Publisher"};
static constexpr std::string_view StoreKey = "OrrivantSDK_UserState";

UserStateManager::UserStateManager() {
    // A text that cannot be read in full is dropped as a whole, so no half-read state is used.
    if (Problems ignored; !ReadJson(The<Store>().GetText(StoreKey), items, ignored)) items.Clear();
    if (!items.empty()) cachedJson = WriteJson(items);
}

void UserStateManager::Set(const std::string& key, int value) {
    if (key.empty() || CountLetters(key) > MaxKeyLength) {
        return logger.Error("User state keys must be between 1 and {} characters.", MaxKeyLength);
    }
    const int* const known = items.Find(key);
    // The limit holds for new keys only: with 16 fields a known key can still change, but a 17th
    // is refused.
    if (!known && items.size() >= MaxFields) {
        return logger.Error("You cannot set more than {} user state fields.", MaxFields);
    }
    // An unchanged value costs no write to the store.
    if (known && *known == value) return;
    items[key] = value;
    SaveUserState();
}

void UserStateManager::Remove(const std::string& key) {
    if (!items.Find(key)) return;
    // Rebuilds the map without the key; the other fields keep their order.
    for (const auto& [name, value] : std::exchange(items, {})) {
        if (name != key) items[name] = value;
    }
    SaveUserState();
}

void UserStateManager::Clear() {
    items.Clear();
    SaveUserState();
}

void UserStateManager::SaveUserState() {
    // An empty state leaves no cached JSON, rather than "{}", and stores an empty text.
    cachedJson.reset();
    if (!items.empty()) cachedJson = WriteJson(items);
    The<Store>().SetText(StoreKey, cachedJson.value_or(""));
}

void Orrivant::SetUserState(const std::string& key, int value) { The<UserStateManager>().Set(key, value); }
void Orrivant::RemoveUserStateField(const std::string& key) { The<UserStateManager>().Remove(key); }
void Orrivant::ClearUserState() { The<UserStateManager>().Clear(); }
