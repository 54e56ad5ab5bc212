// What the primary finger did in this frame. Positions are in screen pixels.
#pragma once

#include "base/math/math.h"
#include "ecs/row.h"

struct InputDown {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "InputDown", .Events = {{On::Added, 91}}, .Cleanup = {Ends::Entity, 14}};
    Vec3 Position;
};
struct InputMove {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "InputMove", .Events = {{On::Added, 92}}, .Cleanup = {Ends::Entity, 35}};
    Vec3 Position;
    Vec3 MoveDelta;  // since the previous position
};
struct InputUp {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "InputUp", .Events = {{On::Added, 94}}, .Cleanup = {Ends::Entity, 57}};
    Vec3 Position;
    Vec3 MoveDelta;  // since it last moved
};
struct InputClick {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "InputClick", .Events = {{On::Added, 90}}, .Cleanup = {Ends::Entity, 12}};
    Vec3 Position;
};
struct InputSwipe {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "InputSwipe", .Events = {{On::Added, 93}}, .Cleanup = {Ends::Entity, 20}};
    Vec3 StartPosition, EndPosition;
    float Duration = 0;  // in seconds
};

struct InputCurrentFingerId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "InputCurrentFingerId", .Unique = true};
    int Value = 0;
};

// A finger has hit a thing in this frame, and the mode does not call that wrong.
struct ValidTap {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "ValidTap", .Unique = true, .Cleanup = {Ends::Entity, 74}};
};
struct WrongTap {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "WrongTap", .Events = {{On::Added, 275}}, .Cleanup = {Ends::Entity, 46}};
    Vec3 Position;
};
