// The timer that brings pickups onto a map, and their dismissal. The map's own records are in map/pickup_records.h.
#pragma once

#include <functional>

#include "ecs/row.h"

enum class ConsumableType;
struct ConsumableCollectableSpawnerData;
struct ConsumableData;

// It counts seconds of play, outlasts maps and is not saved.
struct ConsumableCollectableSpawnTimer {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ConsumableCollectableSpawnTimer", .Unique = true};
    int IndexOnOrderedList = 0;
    const ConsumableCollectableSpawnerData* Data = nullptr;
    float Timer = 0;  // seconds left
};

// Asks for the next kind's timer. A running timer is kept while its kind may still start.
struct ConsumableCollectableStartSpawnTimerRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ConsumableCollectableStartSpawnTimerRequest"};
};
struct ConsumableCollectableSpawnRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ConsumableCollectableSpawnRequest"};
    const ConsumableCollectableSpawnerData* Data = nullptr;
};

// See SetPickupStartCondition.
struct PickupStartCondition {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "PickupStartCondition", .Lookup = ecs::Lookup::One};
    ConsumableType Type = {};
    std::function<bool()> Holds;
};

// Takes all pickups of this kind off the map.
struct ConsumableCollectableDismissRequest {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ConsumableCollectableDismissRequest"};
    const ::ConsumableData* ConsumableData = nullptr;
};
// After a dismissal the kind's next timer has a duration of its own and is saved. The mode ends with that timer.
struct ConsumableCollectableDismissTimerModeActive {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ConsumableCollectableDismissTimerModeActive"};
    const ::ConsumableData* ConsumableData = nullptr;
};
struct ConsumableCollectableDismissTimerModeRemoved {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ConsumableCollectableDismissTimerModeRemoved"};
    const ::ConsumableData* ConsumableData = nullptr;
};
