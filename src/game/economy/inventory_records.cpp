/*
 * Answers what the player holds and may use, without changing it. The amounts rest on
 * FindInventoryEntry, so an entry counts in whichever category it is saved. The Inventory record
 * must exist before they are asked.
 */
#include "game/economy/inventory_records.h"

#include <algorithm>

#include "base/core/enums.h"
#include "ecs/contexts.h"
#include "game/model/products/boosters.h"
#include "game/model/products/consumable_data.h"

InventoryCategories GetCategory(ConsumableType type) {
    return IsCurrencyType(type) ? InventoryCategories::Currencies : InventoryCategories::Consumables;
}

// Searches all categories, because a save may have the entry in any of them.
InventoryEntryData* FindInventoryEntry(ConsumableType type) {
    for (InventoryCategoryData& category : Game().Get<Inventory>().Value.Categories) {
        // The first match wins, in the same category order that CategoryOf in inventory.cpp uses,
        // so reads and changes meet the same entry. The pointer is valid only until the entries
        // change.
        const auto entry = std::ranges::find(category.Entries, NameOf(type), &InventoryEntryData::Id);
        if (entry != category.Entries.end()) return &*entry;
    }
    return nullptr;
}

int HeldAmount(ConsumableType type) {
    const InventoryEntryData* entry = FindInventoryEntry(type);
    // A save may hold a negative count: -4 is reported as 0.
    return entry ? std::max(entry->Count, 0) : 0;
}

bool HasAnyConsumableAmount(std::span<const ConsumableType> types) {
    return std::ranges::any_of(types, [](ConsumableType type) { return HasAnyConsumableAmount(type); });
}

bool HasAnyBoostersAmount() { return HasAnyConsumableAmount(GetBoosterTypes()); }

bool IsUnlocked(ConsumableType type) {
    const GameContext& game = Game();
    switch (type) {
        case ConsumableType::Compass:
            return game.Has<CompassUnlocked>();
        case ConsumableType::Darts:
            return game.Has<DartsUnlocked>();
        case ConsumableType::Lantern:
            return game.Has<LanternUnlocked>();
        default:
            return true;
    }
}
