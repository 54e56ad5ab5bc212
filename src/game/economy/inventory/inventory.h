// How many boosters, tickets and the like the player holds. Saved whenever it changes.
#pragma once

#include "base/tasks/scope.h"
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

int HeldAmount(ConsumableType type);
void AddConsumable(ConsumableType type, int amount);
void RemoveConsumable(ConsumableType type, int amount);  // never goes below zero

class InventoryUserDataSystem {
public:
    void Initialise();

private:
    Scope life{"inventory"};
};
