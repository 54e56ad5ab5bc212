// Boosters in use.
#pragma once

#include "ecs/row.h"

struct BoosterData;
struct ConsumableData;

// As its button does.
struct UseBoosterRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "UseBoosterRequest", .Cleanup = {Ends::Entity, 53}};
    const BoosterData* Booster = nullptr;
};
// One was taken from the inventory, and takes effect.
struct BoosterUsed {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "BoosterUsed", .Events = {{On::Added, 15}}, .Cleanup = {Ends::Entity, 30}};
    const ConsumableData* Booster = nullptr;
};
struct ActiveBooster {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ActiveBooster", .Unique = true, .Events = {{On::Added, 1}, {On::Removed, 2}}};
    const ConsumableData* Value = nullptr;
};

// The player has found enough to use the compass.
struct CompassUnlocked {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CompassUnlocked", .Unique = true, .Events = {{On::Added, 37}, {On::Removed, 38}}};
};
