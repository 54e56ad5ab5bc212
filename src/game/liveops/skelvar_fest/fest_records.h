// The event of an entry tier, and the state of a race.
#pragma once

#include <cstdint>

#include "base/core/clock.h"
#include "base/math/math.h"
#include "ecs/row.h"

struct SkelvarFestItemConfig;
struct SkelvarFestMapConfig;

struct SkelvarFestEventData {
    int CostTier = 0;
    int MapConfigIndex = 0, ItemConfigIndex = 0;
    std::int64_t EventEndDateTicks = 0;  // both "ticks" are Unix times in milliseconds
    int EventColorIndex = 0;
    int LastKnownPlayerCount = 0;
    std::int64_t LastKnownPlayerCountUpdateTicks = 0;

    DateTime EventEndDateTime() const;
    // These clamp the stored index, because the lists may have changed since.
    const SkelvarFestMapConfig& MapConfig() const;
    const SkelvarFestItemConfig& ItemConfig() const;
    Color EventColor() const;
};

template <class F>
void Fields(F& f, SkelvarFestEventData& e) {
    f("CostTier", e.CostTier);
    f("MapConfigIndex", e.MapConfigIndex);
    f("ItemConfigIndex", e.ItemConfigIndex);
    f("EventEndDateTicks", e.EventEndDateTicks);
    f("EventColorIndex", e.EventColorIndex);
    f("LastKnownPlayerCount", e.LastKnownPlayerCount);
    f("LastKnownPlayerCountUpdateTicks", e.LastKnownPlayerCountUpdateTicks);
}

struct SkelvarFestEnabled {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "SkelvarFestEnabled",
                                  .Unique = true,
                                  .Events = {{On::Added, 178}, {On::Removed, 179}}};
};

// A copy of the event whose fee was paid. It stays until the result is closed, even if the stored event expires.
struct SkelvarFestBeingPlayed {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SkelvarFestBeingPlayed", .Unique = true};
    SkelvarFestEventData Value;
};
// The race's map is populated, and nobody has reached the goal.
struct SkelvarFestGameplayInProgress {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "SkelvarFestGameplayInProgress", .Unique = true};
};
struct SkelvarFestPlayerCollectedItem {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "SkelvarFestPlayerCollectedItem", .Unique = true, .Events = {{On::Added, 180}}};
    int CollectedItemCount = 0;
    int Rank = 0;  // from 1
};

// --- an opponent, beside its records of the duel

struct SkelvarFestAIBehavior {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "SkelvarFestAIBehavior",
                                  .Events = {{On::SelfAdded, 176}},
                                  .Lookup = ecs::Lookup::One};
    int Id = 0;
    int CollectDurationMinSeconds = 0, CollectDurationMaxSeconds = 0;  // the maximum is excluded
};
struct SkelvarFestAICollectedItem {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "SkelvarFestAICollectedItem", .Events = {{On::Added, 177}}};
    int CollectedItemCount = 0;
    int NextItemCollectSecondsLeft = 0;
    int Rank = 0;
};
