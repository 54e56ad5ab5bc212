// The things that are hidden on a map.
#pragma once

#include <string>

#include "ecs/row.h"

struct Collectable {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraCollectable"};
};

struct Collected {
    static constexpr ecs::Row Row{
        .Context = In::Game,
        .Name = "TrovaraCollected",
        .Events = {{On::SelfAdded, 200}, {On::SelfRemoved, 201}, {On::Added, 202}, {On::Removed, 203}}};
};

struct ItemId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraItemId", .Lookup = ecs::Lookup::Many};
    std::string Value;
};

// Its place in the area's list of the level design, by which its find is saved; and that area, wherever it was
// shuffled.
struct CollectableIndex {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraCollectableIndex"};
    int Value = 0;
};
struct CollectableOriginalAreaId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CollectableOriginalAreaId"};
    std::string Value;
};

// In the frame in which it was made.
struct Initializing {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraInitializing", .Cleanup = {Ends::Record, 1}};
};
