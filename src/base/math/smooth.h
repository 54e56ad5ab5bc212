// Follows a target smoothly: soon near it, never beyond it. The velocity is kept from frame to frame.
//
//     arrow.Angle = SmoothAngle(arrow.Angle, AngleOf(target - at), turning, 0.3f, clock.Delta());
#pragma once

#include <limits>

#include "base/math/math.h"

constexpr float AnySpeed = std::numeric_limits<float>::infinity();

// smoothTime: about how long it takes to get there, in seconds.
Vec3 Smooth(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float seconds, float mostSpeed = AnySpeed);
float Smooth(float current, float target, float& velocity, float smoothTime, float seconds, float mostSpeed = AnySpeed);
// In degrees, the shortest way.
float SmoothAngle(float current, float target, float& velocity, float smoothTime, float seconds,
                  float mostSpeed = AnySpeed);

// Above -180, up to 180.
float ShortestTurn(float from, float to);
// 0 is to the right, 90 up; above -180, up to 180.
float AngleOf(Vec2 direction);
