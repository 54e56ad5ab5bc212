// What the player owns. Reading and writing happen in memory; Save hands what has changed to a thread of the store's
// own, which writes it in one piece. After a crash at any moment everything stands as one of the saves left it.
#pragma once

#include "engine/store/key_values.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <variant>
#include <vector>

using StoreValue = std::variant<std::int32_t, float, std::string>;
using StoreValues = std::map<std::string, StoreValue, std::less<>>;

class Store : public KeyValues {
public:
    // Made when it is not there. What cannot be read is kept beside a fresh store, which begins with all that could be.
    explicit Store(const std::string& folder);
    ~Store() override;  // saves

    bool Has(std::string_view key) const override;
    int GetInt(std::string_view key, int missing = 0) override;
    float GetFloat(std::string_view key, float missing = 0) override;
    std::string GetText(std::string_view key, std::string_view missing = {}) override;
    void SetInt(std::string_view key, int value) override;
    void SetFloat(std::string_view key, float value) override;
    void SetText(std::string_view key, std::string_view value) override;
    void Delete(std::string_view key) override;
    void DeleteAll();
    void Rename(std::string_view from, std::string_view to);  // replaces what stands there
    const StoreValues& All() const { return values; }

    void Save();     // returns at once
    bool SaveNow();  // waits; false where the disk refuses, then it is tried again later

    // Whole files by name, in the store's folder; a name may hold folders. Written by the thread too.
    std::optional<std::string> ReadFile(std::string_view name);
    void WriteFile(std::string_view name, std::string text);
    void DeleteFile(std::string_view name);

private:
    class Disk;

    void Set(std::string_view key, StoreValue value);

    StoreValues values;
    std::map<std::string, std::optional<StoreValue>, std::less<>> changes;  // since the last save; nothing: deleted
    std::unique_ptr<Disk> disk;
};
