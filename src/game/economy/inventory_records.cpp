#include "game/economy/inventory_records.h"

#include <algorithm>

#include "base/core/enums.h"
#include "ecs/contexts.h"
#include "game/model/products/consumable_data.h"

// Searches all categories, because a save may have the entry in any of them.
InventoryEntry* FindInventoryEntry(ConsumableType type) {
    for (InventoryCategory& category : The<GameContext>().Get<Inventory>().Value.Categories) {
        const auto entry = std::ranges::find(category.Entries, NameOf(type), &InventoryEntry::Id);
        if (entry != category.Entries.end()) return &*entry;
    }
    return nullptr;
}

int HeldAmount(ConsumableType type) {
    const InventoryEntry* entry = FindInventoryEntry(type);
    return entry ? std::max(entry->Count, 0) : 0;
}
