// The records of booster activation.
#pragma once

#include <functional>

#include "ecs/entity.h"
#include "ecs/row.h"
#include "game/economy/inventory_records.h"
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

// The effect of a booster has ended: it ran out, its map ended, or another took its place. OnBoosterEnd hears of it
// from any place in the list of systems.
struct BoosterEnded {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "BoosterEnded"};
    const ConsumableData* Booster = nullptr;
};

// The booster that was made active most recently. It outlasts ActiveBooster, so it tells which booster has ended.
struct LastActiveBooster {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LastActiveBooster", .Unique = true};
    const ConsumableData* Value = nullptr;
};

// Seconds left. They raise their event once a second.
struct CompassCountdown {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "CompassCountdown",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 29}, {On::Removed, 30}}};
    float Value = 0;
};
struct LanternCountdown {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "LanternCountdown",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 110}, {On::Removed, 111}}};
    float Value = 0;
};

// A mode sets this while the compass may only point at some of the items that are still to find.
struct CompassTargetRule {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CompassTargetRule", .Unique = true, .EndsWithMap = true};
    std::function<bool(GameEntity)> Accepts;
};

// The diameter of the lantern's light as a fraction of UprightWidth: now, and after the given seconds.
struct LanternNormalizedRadius {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "LanternNormalizedRadius",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 112}}};
    float NormalizedValue = 0, FutureNormalizedValue = 0, DurationToFutureValue = 0;
};

// How many hints have pointed at an item, since the app started and ever.
struct HintUsageMetadata {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraHintUsageMetadata", .Unique = true};
    int UsedInCurrentSession = 0, UsedInTotal = 0;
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
