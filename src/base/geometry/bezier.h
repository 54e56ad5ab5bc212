// Quadratic and cubic Bezier curves of scalars or vectors. Point clamps t to the range 0 to 1.
#pragma once

#include <vector>

#include "base/math/math.h"

namespace bezier {

template <class T>
constexpr T Point(T from, T handle, T to, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float u = 1 - t;
    return from * (u * u) + handle * (2 * u * t) + to * (t * t);
}
template <class T>
constexpr T Tangent(T from, T handle, T to, float t) {  // t is not clamped
    return (handle - from) * (2 * (1 - t)) + (to - handle) * (2 * t);
}

template <class T>
constexpr T Point(T from, T handle1, T handle2, T to, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float u = 1 - t;
    return from * (u * u * u) + handle1 * (3 * u * u * t) + handle2 * (3 * u * t * t) + to * (t * t * t);
}
template <class T>
constexpr T Tangent(T from, T handle1, T handle2, T to, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float u = 1 - t;
    return (handle1 - from) * (3 * u * u) + (handle2 - handle1) * (6 * u * t) + (to - handle2) * (3 * t * t);
}

}  // namespace bezier

// A cubic Bezier curve with an arc length table.
class BezierCurve {
public:
    BezierCurve(Vec2 from, Vec2 handle1, Vec2 handle2, Vec2 to);

    Vec2 At(float t) const { return bezier::Point(points[0], points[1], points[2], points[3], t); }
    Vec2 TangentAt(float t) const { return bezier::Tangent(points[0], points[1], points[2], points[3], t); }

    float Length() const { return distances.back(); }
    float ProgressAt(float distance) const;  // the t at this arc length
    Rect Bounds() const;

private:
    Vec2 points[4];
    std::vector<float> distances;  // from the start, at even steps of t
};
