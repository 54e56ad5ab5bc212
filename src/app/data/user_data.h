// What the player owns, by key: progress, balances, settings. The<UserData>() is there once start-up has read it; who
// may run earlier asks Maybe<UserData>(). Flags, times and records: engine/store/values.h; one value with its key and
// its default in one place: persistent.h.
#pragma once

#include "base/tasks/signal.h"
#include "engine/store/key_values.h"

class Store;

class UserData : public KeyValues {
public:
    explicit UserData(Store& store) : store(store) {}

    bool Has(std::string_view key) const override;

    // A missing value is stored as soon as it is read: what a player once had stays, whatever later versions begin
    // with. Numbers that an old save kept as texts are understood.
    int GetInt(std::string_view key, int missing = 0) override;
    float GetFloat(std::string_view key, float missing = 0) override;
    std::string GetText(std::string_view key, std::string_view missing = {}) override;

    void SetInt(std::string_view key, int value) override;
    void SetFloat(std::string_view key, float value) override;
    void SetText(std::string_view key, std::string_view value) override;
    void Delete(std::string_view key) override;

    // Tells all who keep something of it in the game's state to read it again: after start-up, and when the game
    // switches.
    void Load();
    // Reads now, if the data is there, and after each load.
    void WhenLoaded(Scope& scope, std::function<void()> read);
    bool IsLoaded() const { return isLoaded; }

private:
    Store& store;
    Signal<> loaded;
    bool isLoaded = false;
};
