// The records of booster activation.
#pragma once

#include "ecs/row.h"
#include "game/map/sessions/interruption_records.h"

struct BoosterData;
struct ConsumableData;

// Requests the use of a booster, as a tap on its button does.
struct UseBoosterRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "UseBoosterRequest", .Cleanup = {Ends::Entity, 53}};
    const BoosterData* Booster = nullptr;
};
// A booster was taken from the inventory and now takes effect.
struct BoosterUsed {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "BoosterUsed", .Events = {{On::Added, 15}}, .Cleanup = {Ends::Entity, 30}};
    const ConsumableData* Booster = nullptr;
};

// The player has found enough to use the compass.
struct CompassUnlocked {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CompassUnlocked", .Unique = true, .Events = {{On::Added, 37}, {On::Removed, 38}}};
};

// Flags on an item: the compass points at it, a dart will hit it, or the lantern lights it.
struct CompassTarget {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "CompassTarget",
                                  .Events = {{On::Added, 31}, {On::SelfAdded, 32}, {On::SelfRemoved, 33}}};
};
struct DartTarget {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "DartTarget", .Events = {{On::SelfAdded, 61}, {On::SelfRemoved, 62}}};
};
struct LanternAffectedCollectable {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "LanternAffectedCollectable",
                                  .Events = {{On::SelfAdded, 108}, {On::SelfRemoved, 109}}};
    float HighlightTimerValue = 0;  // seconds of glow remaining
};
