// A hash map that iterates in insertion order, which saved records and server messages rely on.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/core/error.h"

template <class K, class V>
class OrderedMap {
public:
    struct Entry {
        K Key;
        V Value{};
        friend bool operator==(const Entry&, const Entry&) = default;
    };

    V& operator[](const K& key) {
        if (V* value = Find(key)) return *value;
        entries.push_back({key});
        if (entries.size() * 2 > slots.size()) {
            slots.assign(entries.size() * 4, 0);
            for (std::size_t i = 0; i < entries.size(); ++i) SlotOf(entries[i].Key) = static_cast<std::uint32_t>(i + 1);
        } else {
            SlotOf(key) = static_cast<std::uint32_t>(entries.size());
        }
        return entries.back().Value;
    }

    // Returns null if the key is missing.
    V* Find(const K& key) {
        const std::uint32_t place = slots.empty() ? 0 : SlotOf(key);
        return place ? &entries[place - 1].Value : nullptr;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }

    void Clear() {
        entries.clear();
        slots.clear();
    }
    std::size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries == b.entries; }

private:
    // The hash slot that holds the key, or the free slot (value 0) where it would go.
    std::uint32_t& SlotOf(const K& key) {
        std::size_t slot = std::hash<K>()(key) % slots.size();
        while (slots[slot] && !(entries[slots[slot] - 1].Key == key)) slot = (slot + 1) % slots.size();
        return slots[slot];
    }

    std::vector<Entry> entries;
    std::vector<std::uint32_t> slots;  // indices into entries, plus 1
};

// Merges two maps. Throws DuplicateKey if they share a key.
template <class K, class V>
OrderedMap<K, V> Combined(OrderedMap<K, V> map, const OrderedMap<K, V>& more) {
    for (const auto& [key, value] : more) {
        if (map.Find(key)) Fail<DuplicateKey>("both maps have '{}'", key);
        map[key] = value;
    }
    return map;
}
