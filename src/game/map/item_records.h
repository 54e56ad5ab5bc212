// The things that are hidden on a map.
#pragma once

#include <string>

#include "base/math/math.h"
#include "ecs/row.h"

struct ItemData;

struct Collectable {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraCollectable"};
};

// A spawn point for pickups. It is not an item to find.
struct GenericCollectable {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraGenericCollectable"};
};

// All items of a group have the same id.
struct ItemId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraItemId", .Lookup = ecs::Lookup::Many};
    std::string Value;
};
struct ItemDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraItemData"};
    const ItemData* Value = nullptr;
};
// The id that analytics reports instead of ItemId.
struct ItemTrackingOverrideId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraItemTrackingOverrideId"};
    std::string Value;
};

// The item's index in the level design and its area there, before any shuffling. A find is saved by these two.
struct CollectableIndex {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraCollectableIndex"};
    int Value = 0;
};
struct CollectableOriginalAreaId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "CollectableOriginalAreaId"};
    std::string Value;
};

struct CollectableSkipShuffle {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraCollectableSkipShuffle"};
};

// The item was tapped, and CollectSystem has not yet handled the tap.
struct CollectableClicked {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraCollectableClicked", .Events = {{On::Added, 190}, {On::Removed, 191}}};
};
struct Collected {
    static constexpr ecs::Row Row{
        .Context = In::Game,
        .Name = "TrovaraCollected",
        .Events = {{On::SelfAdded, 200}, {On::SelfRemoved, 201}, {On::Added, 202}, {On::Removed, 203}}};
};

// The item of a pair that was tapped first, and the group of that pair.
struct PairModeSelected {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "PairModeSelected", .Events = {{On::SelfAdded, 148}, {On::SelfRemoved, 149}}};
};
struct PairModeSelectedGroup {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "PairModeSelectedGroup",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 150}, {On::Removed, 151}}};
    std::string Value;
};

// Targeting flags: boosters may choose the item; hints prefer it; hints ignore it.
struct BoosterTarget {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "BoosterTarget"};
};
struct HighPriorityHintTarget {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "HighPriorityHintTarget"};
};
struct IgnoredByHints {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "IgnoredByHints"};
};
// A mode sets this on the things that it adds to a map. Hints point at them once all items within reach are found.
struct FallbackHintTarget {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "FallbackHintTarget"};
};
// A hint points at the item, and the camera moves to it.
struct HintTarget {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraHintTarget", .Events = {{On::Added, 206}}};
};

// Asks the list of items to show this group.
struct CollectableFocused {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraCollectableFocused",
                                  .Events = {{On::Added, 193}},
                                  .Cleanup = {Ends::Entity, 8}};
    std::string Group;
};

// Visual effects on or around the item.
struct CollectableInitialColor {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraCollectableInitialColor",
                                  .Events = {{On::SelfAdded, 194}, {On::SelfRemoved, 195}}};
    Color Value;
};
struct CollectableShine {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraCollectableShine",
                                  .Events = {{On::SelfAdded, 198}, {On::SelfRemoved, 199}}};
};
struct CollectableLockedCloud {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraCollectableLockedCloud",
                                  .Events = {{On::SelfAdded, 196}, {On::SelfRemoved, 197}}};
};
struct CollectableHintCircle {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CollectableHintCircle", .Events = {{On::SelfAdded, 23}, {On::SelfRemoved, 24}}};
};
struct Outline {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "Outline", .Events = {{On::SelfAdded, 146}, {On::SelfRemoved, 147}}};
};
struct TargetArrow {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TargetArrow", .Events = {{On::SelfAdded, 241}, {On::SelfRemoved, 242}}};
};

// Set during the frame in which the item is created. An item collected in that frame was restored from the save, so no
// effect plays.
struct Initializing {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraInitializing", .Cleanup = {Ends::Record, 1}};
};

// The item that stands for a group.
struct ObjectGroupMetaData {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraObjectGroupMetaData", .Lookup = ecs::Lookup::One};
    std::string Id;
    const ItemData* GroupItem = nullptr;
};
