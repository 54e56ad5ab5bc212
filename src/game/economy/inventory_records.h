// What the player holds. inventory/inventory.h changes it.
#pragma once

#include "ecs/row.h"

#include <span>
#include <string>
#include <vector>

enum class ConsumableType;

// The saved form of the inventory: categories with entries named after the consumable types.
struct InventoryEntryData {
    std::string Id;
    int Count = 0;
};
struct InventoryCategoryData {
    std::string Name;
    std::vector<InventoryEntryData> Entries;
};
struct InventoryData {
    static constexpr const char* DefaultCategory = "Default";
    std::vector<InventoryCategoryData> Categories{{DefaultCategory}};
};
enum class InventoryCategories { Consumables, Currencies };

struct Inventory {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraInventory", .Unique = true, .Events = {{On::Added, 207}}};
    InventoryData Value;
};
struct InventoryChange {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraInventoryChange",
                                  .Events = {{On::Added, 208}},
                                  .Cleanup = {Ends::Entity, 4}};
};
struct InventoryConsumableChange {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraInventoryConsumableChange",
                                  .Events = {{On::Added, 209}},
                                  .Cleanup = {Ends::Entity, 5}};
    ConsumableType Type = {};
    int Delta = 0, NewBalance = 0;
};

// The player has met the booster and may use it. The boosters' features set these flags.
struct CompassUnlocked {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CompassUnlocked", .Unique = true, .Events = {{On::Added, 37}, {On::Removed, 38}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.Compass.Unlocked";
};
struct DartsUnlocked {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "DartsUnlocked", .Unique = true, .Events = {{On::Added, 59}, {On::Removed, 60}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.Darts.Unlocked";
};
struct LanternUnlocked {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "LanternUnlocked",
                                  .Unique = true,
                                  .Events = {{On::Added, 113}, {On::Removed, 114}}};
    static constexpr std::string_view SavedAs = "Game.Trovara.Lantern.Unlocked";
};

InventoryCategories GetCategory(ConsumableType type);
InventoryEntryData* FindInventoryEntry(ConsumableType type);  // null if none of that type is held
int HeldAmount(ConsumableType type);
inline bool ContainsConsumable(ConsumableType type) { return FindInventoryEntry(type) != nullptr; }
inline bool HasAnyConsumableAmount(ConsumableType type) { return HeldAmount(type) > 0; }
bool HasAnyConsumableAmount(std::span<const ConsumableType> types);
bool HasAnyBoostersAmount();

bool IsUnlocked(ConsumableType type);  // true for every type that has no flag above
