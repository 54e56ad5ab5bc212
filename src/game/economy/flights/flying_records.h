// Icons that fly over the interface: a find to its card, a reward to its counter. Creating an entity with a
// FlyingElementInfo starts a flight. The entity's other records (an item id, a consumable) tell listeners whether it
// concerns them.
#pragma once

#include <optional>
#include <string>

#include "ecs/row.h"
#include "engine/canvas/widget.h"

struct ConsumableData;

struct FlyingElementInfo {
    std::string Picture;
    std::string Material;  // the name of a PictureLook; empty for none
    float Size = 102;      // the width, in canvas units

    // The start is one of these: a position on the game's canvas, a world position, or the centre of a widget.
    Vec2 StartPosition;
    std::optional<Vec2> StartInWorld;
    Widget Start;

    // The target. A widget is followed if it moves; the position is used if there is no widget.
    Vec2 TargetPosition;
    Widget Target;
    std::string TargetElementId;  // resolved to a widget when the flight starts

    // Seconds, in real time.
    float Delay = 0, MoveDelay = 0, MoveAnimDuration = 0;
    std::string MoveEase = "InQuad";
    std::optional<Vec2> CustomBezierMultiplier;  // shapes the curve; empty picks a random upward arc
    float ScaleUpAnimDuration = 0;               // grows to 1.5 times its size
    bool PlayScaleDownAnim = true;               // shrinks back afterwards
    float ScaleDownDelay = 0, ScaleDownAnimDuration = 0;

    bool ShowTrail = false;
    bool HasShine = false;  // shines until it starts to move
    bool MatchTargetRotation = false;
};

struct FlyingElementInfoRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "FlyingElementInfo", .Events = {{On::Added, 72}}};
    FlyingElementInfo Value = {};
};
struct FlyingElementId {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "FlyingElementId", .Events = {{On::Added, 71}}};
    std::string Value;
};
struct ConsumableDataRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ConsumableData"};
    const ConsumableData* Value = nullptr;
};

// The stages of a flight. Each record lasts one frame.
struct FlyingAnimationPrepare {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "FlyingAnimationPrepare",
                                  .Events = {{On::Added, 69}},
                                  .Cleanup = {Ends::Record, 52}};
};
struct FlyingAnimationStarted {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "FlyingAnimationStarted",
                                  .Events = {{On::Added, 70}},
                                  .Cleanup = {Ends::Record, 24}};
};
struct FlyingAnimationComplete {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "FlyingAnimationComplete",
                                  .Events = {{On::Added, 68}},
                                  .Cleanup = {Ends::Record, 34}};
};

// Marks a find whose icon is still flying. The displayed counts include it only after the flight ends.
struct FindInTheAir {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "FindInTheAir", .Events = {{On::Removed, 276}}};
};
