// The map that is loaded or played.
#pragma once

#include "ecs/row.h"

struct MapData;

struct MapDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraMapData",
                                  .Unique = true,
                                  .Events = {{On::Added, 212}, {On::Removed, 213}},
                                  .Record = "Trovara.MapDataComponent"};
    const MapData* Value = nullptr;
};

// Which of its level designs is played.
struct MapVariationIndex {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraMapVariationIndex",
                                  .Unique = true,
                                  .Events = {{On::Added, 220}},
                                  .Record = "Trovara.MapVariationIndexComponent"};
    int Value = 0;
};

struct MapComplete {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "MapComplete", .Unique = true, .Events = {{On::Added, 139}, {On::Removed, 140}}};
};

// The tab of challenges has been looked at.
struct ChallengesSeen {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ChallengesSeen", .Unique = true};
};
