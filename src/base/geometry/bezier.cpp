/*
 * Measures a cubic curve by sampling it at even steps of t. The constructor sums the chords into a
 * table of ascending distances, which ProgressAt searches to turn a length back into t.
 */
#include "base/geometry/bezier.h"

static constexpr int Steps = 100;

BezierCurve::BezierCurve(Vec2 from, Vec2 handle1, Vec2 handle2, Vec2 to) : points{from, handle1, handle2, to} {
    distances.reserve(Steps + 1);
    distances.push_back(0);
    for (int i = 1; i <= Steps; ++i) {
        const float before = static_cast<float>(i - 1) / Steps, now = static_cast<float>(i) / Steps;
        distances.push_back(distances.back() + Distance(At(before), At(now)));
    }
}

float BezierCurve::ProgressAt(float distance) const {
    // Leaving out both end entries keeps next - 1 and next inside the table for too small or too
    // large distances.
    const auto next = std::upper_bound(distances.begin() + 1, distances.end() - 1, distance);
    const float before = *(next - 1), length = *next - before;
    // Between entries 2 and 4, a distance of 3 gives 0.5 of a step.
    const float inStep = length > 0 ? std::clamp((distance - before) / length, 0.0f, 1.0f) : 0;
    return (static_cast<float>(next - 1 - distances.begin()) + inStep) / Steps;
}

Rect BezierCurve::Bounds() const {
    Rect bounds{points[0], points[0]};
    for (int i = 1; i <= Steps; ++i) {
        const Vec2 at = At(static_cast<float>(i) / Steps);
        bounds = bounds.Joined({at, at});
    }
    return bounds;
}
