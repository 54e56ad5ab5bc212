// Lists of entities to which something happened since somebody looked.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ecs/row.h"

namespace ecs {

// An entity inside a known world. Creation indices are never used twice, so an entry outlives its entity unharmed.
struct Entry {
    static constexpr std::uint32_t Nobody = ~0u;

    std::uint32_t Slot = 0, Index = Nobody;
    explicit operator bool() const { return Index != Nobody; }
    friend bool operator==(Entry, Entry) = default;
};

// Each entity once, in order of its first change. Repeats are dropped when the list is full or taken, not before.
class Changes {
public:
    bool IsEmpty() const { return entries.empty(); }
    void Add(Entry entity) {
        if (entries.size() == entries.capacity()) MakeRoom();
        entries.push_back(entity);
    }
    void Clear() { entries.clear(); }

    // Takes the batch out, so that its users may run again while they run.
    std::vector<Entry> Take();
    // For its memory.
    void GiveBack(std::vector<Entry>&& batch);

private:
    void MakeRoom();

    std::vector<Entry> entries;
};

// Numbers of those that have something to do. Walked upwards, later ones that wake on the way are served too.
class Awake {
public:
    void Wake(int place) {
        words[place >> 6] |= std::uint64_t{1} << (place & 63);
        filled |= 1u << (place >> 6);
    }
    // The first from this place on, which goes to sleep; -1 when all sleep.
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
