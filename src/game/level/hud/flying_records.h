// Things that fly over the interface: a find to its card, a reward to where it is counted. Whoever makes an entity with
// a FlyingElementInfo starts a flight; what else the entity carries (an item's id, a consumable) tells the receivers
// whether it is for them.
#pragma once

#include <optional>
#include <string>

#include "ecs/row.h"
#include "engine/canvas/widget.h"

struct FlyingElementInfo {
    std::string Picture;
    float Size = 102;  // its width, in units

    // Where it begins: a place on the game's canvas, one in the world as it is seen then, or the middle of a widget.
    Vec2 StartPosition;
    std::optional<Vec2> StartInWorld;
    Widget Start;

    // Where it goes. A widget is followed wherever it moves meanwhile; the place is for when there is none.
    Vec2 TargetPosition;
    Widget Target;
    std::string TargetElementId;  // finds the widget when the flight begins

    // Seconds, in real time.
    float Delay = 0, MoveDelay = 0, MoveAnimDuration = 0;
    std::string MoveEase = "InQuad";
    std::optional<Vec2> CustomBezierMultiplier;  // the shape of its way; none: anything upwards
    float ScaleUpAnimDuration = 0;               // to half as large again
    bool PlayScaleDownAnim = true;               // and back
    float ScaleDownDelay = 0, ScaleDownAnimDuration = 0;

    bool ShowTrail = false;
    bool HasShine = false;  // until it moves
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

// Its way through the air. Each is told in one frame.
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

// A find until it lands, or its flight ends early. What the player reads counts it only then.
struct FindInTheAir {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "FindInTheAir", .Events = {{On::Removed, 276}}};
};
