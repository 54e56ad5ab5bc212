// Bookkeeping of changed entities and pending work.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ecs/row.h"

namespace ecs {

// Identifies an entity within a world. Creation indices are never reused, so a stale Entry is safely detected as dead.
struct Entry {
    static constexpr std::uint32_t NoIndex = ~0u;

    std::uint32_t Slot = 0, Index = NoIndex;
    explicit operator bool() const { return Index != NoIndex; }
    friend bool operator==(Entry, Entry) = default;
};

// Changed entities in the order of their first change. Duplicates are removed lazily, when the list is full or taken.
class Changes {
public:
    bool IsEmpty() const { return entries.empty(); }
    void Add(Entry entity) {
        if (entries.size() == entries.capacity()) MakeRoom();
        entries.push_back(entity);
    }
    void Clear() { entries.clear(); }

    // Moves the batch out, so that new changes can be added while it is processed.
    std::vector<Entry> Take();
    // Returns a processed batch so that its allocation is reused.
    void GiveBack(std::vector<Entry>&& batch);

private:
    void MakeRoom();

    std::vector<Entry> entries;
};

// A bit set of the indices that have work pending. An ascending iteration also visits higher ones set meanwhile.
class PendingSet {
public:
    void Wake(int place) {
        words[place >> 6] |= std::uint64_t{1} << (place & 63);
        filled |= 1u << (place >> 6);
    }
    // Returns and clears the first set index at or after `from`, or -1 if there is none.
    int Next(int from) {
        if (!filled) return -1;
        for (std::size_t i = from >> 6; i < words.size(); ++i) {
            const std::uint64_t rest = words[i] & ~std::uint64_t{0} << (i == std::size_t(from >> 6) ? from & 63 : 0);
            if (!rest) continue;
            words[i] &= ~(rest & -rest);
            if (!words[i]) filled &= ~(1u << i);
            return static_cast<int>(i * 64) + __builtin_ctzll(rest);
        }
        return -1;
    }

private:
    std::uint32_t filled = 0;
    std::array<std::uint64_t, (LastPlace + 1) / 64> words = {};
};

}  // namespace ecs
