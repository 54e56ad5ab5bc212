// The areas of the map in play: one entity each.
#pragma once

#include <memory>
#include <string>

#include "ecs/row.h"

struct AreaContentData;
struct AreaData;

struct Area {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraArea"};
};

// Something can be found there.
struct AreaInteractive {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AreaInteractive"};
};

// Items carry the id of the area in which they lie, too.
struct AreaId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaId", .Lookup = ecs::Lookup::Many};
    std::string Value;
};

// Its place in the map's list.
struct AreaIndex {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaIndex"};
    int Value = 0;
};

struct AreaDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaData"};
    const AreaData* Value = nullptr;
};

// What the level design hides there, and which of its fillings is played.
struct AreaContentDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaContentData"};
    std::shared_ptr<const AreaContentData> Value;
};
struct AreaBatchIndex {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaBatchIndex", .Events = {{On::Added, 183}}};
    int Value = 0;
};

// Finds on the whole map that open it.
struct AreaUnlockCollectCountRequirement {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AreaUnlockCollectCountRequirement"};
    int Value = 0;
};
struct AreaLocked {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraAreaLocked",
                                  .Events = {{On::SelfAdded, 185}, {On::SelfRemoved, 186}, {On::Removed, 187}}};
};
// The player's finds have unlocked the area in this frame.
struct AreaJustUnlocked {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AreaJustUnlocked", .Cleanup = {Ends::Record, 70}};
};

// The player has been shown that it is open.
struct AreaDiscovered {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaDiscovered", .Events = {{On::Added, 184}}};
};

struct AreaComplete {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "AreaComplete", .Events = {{On::Added, 12}, {On::Removed, 13}}};
};

// An area has opened, and the popup that tells it is still to come.
struct AreaUnlockingInProgress {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AreaUnlockingInProgress", .Unique = true};
};
// In seconds.
struct TimeSinceLastUnlockedArea {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraTimeSinceLastUnlockedArea",
                                  .Unique = true,
                                  .Record = "Trovara.TimeSinceLastUnlockedAreaComponent"};
    float Value = 0;
};

// The area under the middle of the screen.
struct CurrentAreaId {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraCurrentAreaId",
                                  .Unique = true,
                                  .Events = {{On::Added, 204}},
                                  .Record = "Trovara.CurrentAreaIdComponent"};
    std::string Value;
};
