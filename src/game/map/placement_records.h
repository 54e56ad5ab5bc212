// The position and appearance of a thing on the map. Its view follows these records.
#pragma once

#include <string>

#include "base/math/math.h"
#include "ecs/row.h"
#include "engine/draw/sorting.h"
#include "engine/draw/sprites.h"
#include "engine/scene/object.h"

// Anything that a level design has placed.
struct MapObject {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraObject"};
};

// The position in the world, and relative to the parent. They are equal if there is no parent.
struct Position3 {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Position3", .Events = {{On::SelfAdded, 155}}};
    Vec3 Value;
};
struct LocalPosition3 {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "LocalPosition3", .Events = {{On::SelfAdded, 132}}};
    Vec3 Value;
};
struct MapParent {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraParent", .Events = {{On::SelfAdded, 222}}};
    ObjectRef Value;
};
struct Angle {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAngle", .Events = {{On::SelfAdded, 182}}};
    float Value = 0;
};
struct Flipped {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraFlipped", .Events = {{On::SelfAdded, 205}}};
    bool Value = false;
};
// Multiplies the template's own scale.
struct ScaleMultiplier {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraScaleMultiplier", .Events = {{On::SelfAdded, 224}}};
    float Value = 1;
};

// Replaces the item's picture for this placement, for example with a floating version.
struct ItemPicture {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ItemPicture"};
    std::string Value;
};
struct Alpha {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraAlpha", .Events = {{On::SelfAdded, 181}}};
    float Value = 1;
};
struct SortingLayerRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraSortingLayer", .Events = {{On::SelfAdded, 225}}};
    SortingLayer Value = SortingLayer::Default;
};
struct SortingOrder {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraSortingOrder", .Events = {{On::SelfAdded, 226}}};
    int Value = 0;
};
struct SpriteMaskInteraction {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraSpriteMaskInteraction", .Events = {{On::SelfAdded, 227}}};
    Masking Value = Masking::None;
};
// The sorting layer of a marker on the thing.
struct RendererSortingLayerId {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "RendererSortingLayerId", .Events = {{On::SelfAdded, 171}}};
    SortingLayer Value = SortingLayer::Default;
};

// A mask. Items can be set to show only inside or only outside it.
struct Mask {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraMask"};
};
struct MaskId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraMaskId"};
    std::string Value;
};
struct Scale {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "TrovaraScale", .Events = {{On::SelfAdded, 223}}};
    Vec2 Value{1, 1};
};
