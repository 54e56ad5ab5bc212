// What the player holds. inventory/inventory.h changes it.
#pragma once

#include "ecs/row.h"

#include <string>
#include <vector>

enum class ConsumableType;

// The saved form of the inventory: categories with entries named after the consumable types.
struct InventoryEntry {
    std::string Id;
    int Count = 0;
};
struct InventoryCategory {
    std::string Name;
    std::vector<InventoryEntry> Entries;
};
struct InventoryData {
    std::vector<InventoryCategory> Categories{{"Default"}};
};

struct Inventory {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraInventory", .Unique = true, .Events = {{On::Added, 207}}};
    InventoryData Value;
};
struct InventoryConsumableChange {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraInventoryConsumableChange",
                                  .Events = {{On::Added, 209}},
                                  .Cleanup = {Ends::Entity, 5}};
    ConsumableType Type = {};
    int Delta = 0, NewBalance = 0;
};

InventoryEntry* FindInventoryEntry(ConsumableType type);  // null if none of that type is held
int HeldAmount(ConsumableType type);
