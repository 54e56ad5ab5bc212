#pragma once

#include "ecs/row.h"

class Camera;

// The camera of the running game. Its entity has a view, so that effects can be attached to the camera.
struct CameraRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Camera", .Unique = true};
    Camera* Value = nullptr;
};
