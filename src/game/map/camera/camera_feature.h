// Makes the camera and lets fingers move it: one drags the map, two look closer, the wheel does, too.
#pragma once

#include <optional>

#include "base/math/math.h"
#include "ecs/feature.h"
#include "ecs/reactive.h"

class Clock;
class Input;
struct Touch;

class InitializeCameraSystem {
public:
    void Initialise(GameContext& game);
    void TearDown(GameContext& game);
};

class UpdateCameraSystem {
public:
    void Execute(GameContext& game, const Input& input, const Clock& clock);

private:
    void Follow(const Touch& finger, float seconds);
    void Follow(const Touch& first, const Touch& second);
    void FollowWheel(const Input& input, float seconds);
    void Glide(float seconds);

    bool isFree = false;             // the fingers came down on the map
    Vec2 speed;                      // of the glide, in pixels a second
    float sinceLastMove = 0;         // of a finger, in seconds
    std::optional<float> wheelZoom;  // where the wheel leads
};

// To the first one that is asked for in a frame.
class CameraMoveToAreaSystem : public Reactive {
public:
    CameraMoveToAreaSystem();
};

class CameraFeature : public Feature {
public:
    CameraFeature();
};
