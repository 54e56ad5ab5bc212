// These systems create the camera and move it: one finger drags, and a pinch or the mouse wheel zooms.
#pragma once

#include <optional>

#include "base/math/math.h"
#include "base/tasks/signal.h"
#include "ecs/feature.h"
#include "ecs/reactive.h"

class Clock;
class Input;
struct Touch;

class InitializeCameraSystem {
public:
    void Initialise(GameContext& game);
    void TearDown(GameContext& game);

private:
    Connection turns, bannerChanges;
};

// The panel at the bottom covers a part of the map, which therefore moves with it.
class KeepCameraInsideSystem : public Reactive {
public:
    KeepCameraInsideSystem();
};

class UpdateCameraSystem {
public:
    void Execute(const Input& input, const Clock& clock);

private:
    void Follow(const Touch& finger, float seconds);
    void Follow(const Touch& first, const Touch& second);
    void FollowWheel(const Input& input, float seconds);
    void Glide(float seconds);

    bool isFree = false;             // the touch began on the map
    Vec2 speed;                      // the inertia, in pixels per second
    float sinceLastMove = 0;         // seconds since a finger moved
    std::optional<float> wheelZoom;  // the wheel's target zoom
};

// Moves the camera to an area. Only the first request of a frame is handled.
class CameraMoveToAreaSystem : public Reactive {
public:
    CameraMoveToAreaSystem();
};

class CameraFeature : public Feature {
public:
    CameraFeature();
};
