#include "ecs/changes.h"

#include <algorithm>
#include <utility>

namespace ecs {

namespace {

void DropRepeats(std::vector<Entry>& entries) {
    // Fast path: a long list usually holds new entities in creation order, and then has no duplicates.
    const auto notLater = [](Entry a, Entry b) { return a.Index >= b.Index; };
    if (std::ranges::adjacent_find(entries, notLater) == entries.end()) return;

    auto kept = entries.begin();
    if (entries.size() <= 32) {
        for (Entry entity : entries) {
            if (std::find(entries.begin(), kept, entity) == kept) *kept++ = entity;
        }
    } else {
        // A slot holds one entity at a time, so it is enough to remember the last one seen in each slot.
        const std::uint32_t slots = std::ranges::max(entries, {}, &Entry::Slot).Slot + 1;
        std::vector<std::uint32_t> seen(slots, Entry::NoIndex);
        for (Entry entity : entries) {
            if (std::exchange(seen[entity.Slot], entity.Index) != entity.Index) *kept++ = entity;
        }
    }
    entries.erase(kept, entries.end());
}

}  // namespace

std::vector<Entry> Changes::Take() {
    DropRepeats(entries);
    return std::exchange(entries, {});
}

void Changes::GiveBack(std::vector<Entry>&& batch) {
    if (!entries.empty() || batch.capacity() <= entries.capacity()) return;
    batch.clear();
    entries = std::move(batch);
}

void Changes::MakeRoom() {
    DropRepeats(entries);
    if (entries.size() * 2 > entries.capacity()) entries.reserve(std::max<std::size_t>(8, entries.capacity() * 2));
}

}  // namespace ecs
