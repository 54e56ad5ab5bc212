// The areas of the map in play: one entity each.
#pragma once

#include <memory>
#include <string>

#include "base/math/math.h"
#include "ecs/row.h"

struct AreaContentData;
struct AreaData;

struct Area {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraArea"};
};

// The area is playable: items can be found in it.
struct AreaInteractive {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AreaInteractive"};
};

// Also set on items, where it names the area that contains them.
struct AreaId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaId", .Lookup = ecs::Lookup::Many};
    std::string Value;
};

// The area's index in the map's list.
struct AreaIndex {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaIndex"};
    int Value = 0;
};

struct AreaDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaData"};
    const AreaData* Value = nullptr;
};

// Set by the area's view when it is linked. Read it through AreaBounds.
struct AreaViewBounds {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AreaViewBounds"};
    Rect Value;
};

// The area's part of the level design, and the index of the batch that is played.
struct AreaContentDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaContentData"};
    std::shared_ptr<const AreaContentData> Value;
};
struct AreaBatchIndex {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaBatchIndex", .Events = {{On::Added, 183}}};
    int Value = 0;
};

// The number of finds on the whole map that unlocks the area.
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

// The player has been shown that the area is unlocked.
struct AreaDiscovered {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAreaDiscovered", .Events = {{On::Added, 184}}};
};

// All of the area's items have been found.
struct AreaComplete {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "AreaComplete", .Events = {{On::Added, 12}, {On::Removed, 13}}};
};

// An area was unlocked, and its popup has not opened yet.
struct AreaUnlockingInProgress {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "AreaUnlockingInProgress", .Unique = true, .EndsWithMap = true};
};
// In seconds.
struct TimeSinceLastUnlockedArea {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraTimeSinceLastUnlockedArea",
                                  .Unique = true,
                                  .Record = "Trovara.TimeSinceLastUnlockedAreaComponent"};
    static constexpr std::string_view SavedAs = "Game.Trovara.TimeSinceLastUnlockedArea";
    float Value = 0;
};

// The area under the middle of the screen.
struct CurrentAreaId {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraCurrentAreaId",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 204}},
                                  .Record = "Trovara.CurrentAreaIdComponent"};
    std::string Value;
};
