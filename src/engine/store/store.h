// The player's saved data. Reads and writes happen in memory; Save passes the changes to a background thread, which
// writes them in one transaction. After a crash, the data is exactly as one of the saves left it.
#pragma once

#include "base/tasks/task.h"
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
    // Creates the store if it is missing. A damaged one is set aside, and a new one starts with all that could be
    // recovered.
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
    void Rename(std::string_view from, std::string_view to);  // overwrites `to`
    const StoreValues& All() const { return values; }

    void Save();         // returns at once
    bool SaveNow();      // blocks; returns false if writing failed, and retries later
    void WaitForDisk();  // until what has been saved so far is written
    // The disk did not take what was saved last, for example because it is full. The store goes on trying.
    bool IsRefused() const;

    // Saves without holding up the frame. The task ends once the values are on the disk, so it goes on waiting for as
    // long as the disk refuses them.
    Task<> SaveAndWait(Scope& scope);
    // Makes SaveAndWait write at once. A script's frames pass faster than the disk, and must not depend on that race.
    bool IsScripted = false;

    // Whole files in the store's folder; a name may include subfolders. The background thread writes these too.
    std::optional<std::string> ReadFile(std::string_view name);
    void WriteFile(std::string_view name, std::string text);
    void DeleteFile(std::string_view name);

private:
    class Disk;

    void Set(std::string_view key, StoreValue value);

    StoreValues values;
    std::map<std::string, std::optional<StoreValue>, std::less<>> changes;  // unsaved; nullopt: deleted
    std::unique_ptr<Disk> disk;
};
