/*
 * Moves a value towards a target like a damped spring, one frame at a time. The float version runs
 * the Vec3 one along X, and SmoothAngle runs the float one towards the nearest equivalent of its
 * target angle.
 */
#include "base/math/smooth.h"

#include <cmath>

Vec3 Smooth(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float seconds, float mostSpeed) {
    if (seconds <= 0) return current;
    smoothTime = std::max(smoothTime, 0.0001f);
    const float omega = 2 / smoothTime, x = omega * seconds;
    // Approximates exp(-x), which keeps long frames stable.
    const float kept = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);

    // Shortening the way to mostSpeed * smoothTime is what limits the speed.
    const Vec3 goal = MoveTowards(current, target, mostSpeed * smoothTime), way = current - goal;

    const Vec3 moved = (velocity + way * omega) * seconds;
    velocity = (velocity - moved * omega) * kept;
    const Vec3 next = goal + (way + moved) * kept;
    // The product is positive once next lies beyond the target; then the motion ends there.
    if (Dot(target - current, next - target) <= 0) return next;
    velocity = {};
    return target;
}

float Smooth(float current, float target, float& velocity, float smoothTime, float seconds, float mostSpeed) {
    Vec3 along{velocity, 0, 0};
    const Vec3 next = Smooth(Vec3{current, 0, 0}, Vec3{target, 0, 0}, along, smoothTime, seconds, mostSpeed);
    velocity = along.X;
    return next.X;
}

float SmoothAngle(float current, float target, float& velocity, float smoothTime, float seconds, float mostSpeed) {
    return Smooth(current, current + ShortestTurn(current, target), velocity, smoothTime, seconds, mostSpeed);
}

float ShortestTurn(float from, float to) {
    const float turn = std::remainder(to - from, 360.0f);
    // std::remainder can return either -180 or 180 for a half turn.
    return turn == -180 ? 180 : turn;
}

float AngleOf(Vec2 direction) { return std::atan2(direction.Y, direction.X) * 57.29578f; }
