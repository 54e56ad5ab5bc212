// Authored records that others name by their keys: items, worlds, game modes. Whoever holds a reference uses it like a
// pointer; a table is for those who look for something else than what a record names:
//
//     const ItemData* ball = Assets<ItemData>().Find("Ball");
//     for (const auto& [key, mode] : Assets<GameModeData>()) ...
#pragma once

#include "base/core/the.h"
#include "base/records/asset_ref.h"

#include <map>

template <class T>
class AssetTable {
public:
    // Null where there is none.
    const T* Find(std::string_view key) const {
        const auto found = records.find(key);
        return found == records.end() ? nullptr : &found->second;
    }
    auto begin() const { return records.begin(); }
    auto end() const { return records.end(); }

private:
    friend class AssetFiles;
    std::map<std::string, T, std::less<>> records;
};

template <class T>
const AssetTable<T>& Assets() {
    return The<const AssetTable<T>>();
}
