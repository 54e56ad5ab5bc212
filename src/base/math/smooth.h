// Damped motion towards a target, without overshoot. The caller keeps the velocity from frame to frame.
//
//     arrow.Angle = SmoothAngle(arrow.Angle, AngleOf(target - at), turning, 0.3f, clock.Delta());
#pragma once

#include <limits>

#include "base/math/math.h"

constexpr float AnySpeed = std::numeric_limits<float>::infinity();

// smoothTime: about how long it takes to get there, in seconds.
Vec3 Smooth(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float seconds, float mostSpeed = AnySpeed);
float Smooth(float current, float target, float& velocity, float smoothTime, float seconds, float mostSpeed = AnySpeed);
// For angles in degrees; it turns the shortest way.
float SmoothAngle(float current, float target, float& velocity, float smoothTime, float seconds,
                  float mostSpeed = AnySpeed);

// The signed difference of two angles, in the range (-180, 180].
float ShortestTurn(float from, float to);
// The angle of a vector, in the range (-180, 180]: 0 is right, 90 is up.
float AngleOf(Vec2 direction);
