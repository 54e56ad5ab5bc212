/*
 * Finds and changes entries by the names of the category and the entry. Set does all the writing:
 * Add and Remove work out the new count from GetAmount and hand it over, and AddOrRemove picks
 * between them by sign. Counts stay between 0 and the largest int, and a negative count from a
 * save is read as 0.
 */
#include "game/economy/inventory/inventory_data.h"

#include <algorithm>
#include <limits>

#include "game/economy/inventory_records.h"

namespace {

constexpr int LargestCount = std::numeric_limits<int>::max();

// Takes const and mutable data alike. The pointer leads into the vector, so it is valid only until
// a category is added.
auto* FindCategory(auto& data, std::string_view name) {
    const auto found = std::ranges::find(data.Categories, name, &InventoryCategoryData::Name);
    return found == data.Categories.end() ? nullptr : &*found;
}

const InventoryEntryData* FindEntry(const InventoryData& data, std::string_view id, std::string_view name) {
    const InventoryCategoryData* category = FindCategory(data, name);
    if (!category) return nullptr;
    const auto found = std::ranges::find(category->Entries, id, &InventoryEntryData::Id);
    return found == category->Entries.end() ? nullptr : &*found;
}

InventoryEntryData& GetOrAddInventoryEntry(InventoryCategoryData& category, std::string_view id) {
    const auto found = std::ranges::find(category.Entries, id, &InventoryEntryData::Id);
    return found != category.Entries.end() ? *found : category.Entries.emplace_back(std::string(id));
}

}  // namespace

namespace inventory {

int GetAmount(const InventoryData& data, std::string_view id, std::string_view category) {
    const InventoryEntryData* entry = FindEntry(data, id, category);
    return entry ? std::max(entry->Count, 0) : 0;
}

// True even for an entry with a negative count, for which GetAmount gives 0.
bool Contains(const InventoryData& data, std::string_view id, std::string_view category) {
    return FindEntry(data, id, category) != nullptr;
}

bool Set(InventoryData& data, std::string_view id, int amount, std::string_view category) {
    if (amount < 0) return false;
    InventoryCategoryData* found = FindCategory(data, category);
    InventoryCategoryData& target = found ? *found : data.Categories.emplace_back(std::string(category));
    GetOrAddInventoryEntry(target, id).Count = amount;
    // Ends the reference to the entry, so the count is written first. It also clears any other
    // entry of this category that is at zero.
    std::erase_if(target.Entries, [](const InventoryEntryData& entry) { return entry.Count == 0; });
    return true;
}

int Add(InventoryData& data, std::string_view id, int amount, std::string_view category) {
    if (amount < 1) return -1;
    // Only the room left is added, so the sum cannot overflow: with 2147483647 held, the room is 0
    // and the count stays.
    const int held = GetAmount(data, id, category), count = held + std::min(amount, LargestCount - held);
    Set(data, id, count, category);
    return count;
}

int Remove(InventoryData& data, std::string_view id, int amount, std::string_view category) {
    // An unknown entry returns before Set, which would otherwise add an empty category.
    if (amount < 1 || !Contains(data, id, category)) return 0;
    const int count = std::max(GetAmount(data, id, category) - amount, 0);
    Set(data, id, count, category);
    return count;
}

int AddOrRemove(InventoryData& data, std::string_view id, int amount, std::string_view category) {
    // The smallest int, -2147483648, has no positive counterpart, so it is raised to -2147483647
    // before its sign is changed.
    return amount < 0 ? Remove(data, id, -std::max(amount, -LargestCount), category) : Add(data, id, amount, category);
}

}  // namespace inventory
