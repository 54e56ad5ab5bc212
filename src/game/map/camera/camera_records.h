// The records of the map's camera, and the requests to move it.
#pragma once

#include <string>

#include "base/math/math.h"
#include "ecs/row.h"
#include "ui/views/camera_record.h"

struct CameraZoom {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CameraZoom", .Unique = true, .Events = {{On::Added, 21}}};
    float Value = 0;
};
struct CameraMaxZoomIn {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CameraMaxZoomIn", .Unique = true, .Events = {{On::Added, 17}}};
    float Value = 0;
};
struct CameraMaxZoomOut {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CameraMaxZoomOut", .Unique = true, .Events = {{On::Added, 18}}};
    float Value = 0;
};
// A narrower zoom range than the mode's, which holds until it is removed.
struct NarrowedZoomLimits {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "NarrowedZoomLimits", .Unique = true};
    float Nearest = 0, Farthest = 0;
};
struct MoveAreaBounds {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "MoveAreaBounds",
                                  .Unique = true,
                                  .EndsWithMap = true,
                                  .Events = {{On::Added, 142}}};
    Rect Value;
};

// Fingers do not move the camera while it is above 0. Only CameraLock changes it.
struct CameraLockCount {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CameraLockCount", .Unique = true, .Events = {{On::Added, 16}}};
    int Value = 0;
};

// Requests to move or zoom the camera. They are clamped to its limits.
struct CameraTargetPosition {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CameraTargetPosition", .Events = {{On::Added, 19}, {On::SelfAdded, 20}}};
    Vec3 Value;
};
struct CameraZoomTarget {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "CameraZoomTarget", .Unique = true, .Events = {{On::Added, 22}}};
    float ZoomTarget = 0, Duration = 0;
};
struct CameraMoveToAreaRequest {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TrovaraCameraMoveToAreaRequest", .Cleanup = {Ends::Entity, 7}};
    std::string AreaId;
};

// The HUD sets these four. The camera keeps the part of the screen that the panel covers clear. On a landscape screen
// the panel stands at the left and has a width, elsewhere it lies at the bottom and has a height.
struct SidePanelWidth {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "SidePanelWidth", .Unique = true, .Events = {{On::Added, 234}}};
    float Value = 0;
};
struct BottomPanelHeight {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "BottomPanelHeight", .Unique = true};
    float Value = 0;
};
// From 0, closed, to 1.
struct BottomPanelOpenFactor {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "BottomPanelOpenFactor", .Unique = true, .Events = {{On::Added}}};
    float Value = 0;
};
struct BottomPanelActive {
    static constexpr ecs::Row Row{.Context = In::Game,
                                  .Name = "TrovaraBottomPanelActive",
                                  .Unique = true,
                                  .Events = {{On::Added, 188}, {On::Removed, 189}}};
};
