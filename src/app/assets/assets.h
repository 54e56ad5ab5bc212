// A table of authored records that are referenced by key: items, worlds, game modes. An AssetRef is used like a
// pointer; use the table to look up a key or to iterate:
//
//   const ItemData* ball = Assets<ItemData>().Find("Ball");
//   for (const auto& [key, mode] : Assets<GameModeData>()) ...
#pragma once

#include "base/core/the.h"
#include "base/records/asset_ref.h"

#include <map>

template <class T>
class AssetTable {
public:
    // Returns null for an unknown key.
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
