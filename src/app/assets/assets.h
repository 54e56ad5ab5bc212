// Authored records that others name by their keys: items, worlds, game modes.
//
//     const ItemData* ball = Find(area.FirstItem);  // an AssetRef<ItemData>; null where it names none
//     for (const auto& [key, mode] : Assets<GameModeData>()) ...
#pragma once

#include "base/asset_ref.h"
#include "base/the.h"

#include <map>

template <class T>
class AssetTable {
public:
    const T* Find(std::string_view key) const {
        const auto found = records.find(key);
        return found == records.end() ? nullptr : &found->second;
    }
    auto begin() const { return records.begin(); }
    auto end() const { return records.end(); }

    // False, and nothing changes, where the key is taken.
    bool Add(std::string key, T record) { return records.emplace(std::move(key), std::move(record)).second; }

private:
    std::map<std::string, T, std::less<>> records;
};

template <class T>
const AssetTable<T>& Assets() {
    return The<const AssetTable<T>>();
}
template <class T>
const T* Find(const AssetRef<T>& ref) {
    return Assets<T>().Find(ref.Key);
}
