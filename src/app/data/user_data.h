// The player's saved data by key: progress, balances, settings. The<UserData>() exists once start-up has read it; code
// that may run earlier uses Maybe<UserData>(). See engine/store/values.h for flags, times and records, and persistent.h
// for typed keys with defaults.
#pragma once

#include "base/tasks/signal.h"
#include "engine/store/key_values.h"

class Store;

class UserData : public KeyValues {
public:
    explicit UserData(Store& store) : store(store) {}

    bool Has(std::string_view key) const override;

    // Reading a missing value stores the default, so a later version with another default does not change it for this
    // player. A number that an earlier version saved as another type, or as a text, is converted. A value that does not
    // fit reads as `missing`; it is logged and kept as "<key>.unreadable".
    int GetInt(std::string_view key, int missing = 0) override;
    float GetFloat(std::string_view key, float missing = 0) override;
    std::string GetText(std::string_view key, std::string_view missing = {}) override;

    void SetInt(std::string_view key, int value) override;
    void SetFloat(std::string_view key, float value) override;
    void SetText(std::string_view key, std::string_view value) override;
    void Delete(std::string_view key) override;

    // Runs the WhenLoaded callbacks. It is called after start-up and on every game switch.
    void Load();
    // Calls `read` now if the data is loaded, and again after every load.
    void WhenLoaded(Scope& scope, std::function<void()> read);
    bool IsLoaded() const { return isLoaded; }

private:
    Store& store;
    Signal<> loaded;
    bool isLoaded = false;
};
