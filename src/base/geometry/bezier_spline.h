// A path of joined cubic Bezier curves, parameterized by arc length so that it is followed at constant speed.
//
//     const BezierSpline path({{0, 0}, {40, 60}, {120, 60}, {160, 0}});
//     boat.SetLocalPosition(path.At(0.25f));  // after a quarter of its length
//
// Point 0, 3, 6 ... are joints, the others the handles between them.
#pragma once

#include <vector>

#include "base/geometry/bezier.h"

// How the two handles of a joint follow each other.
enum class BezierControlPointMode { Free, Aligned, Mirrored };

class BezierSpline {
public:
    explicit BezierSpline(std::vector<Vec2> points = {{0, 0}, {4, 0}, {6, 0}, {10, 0}});

    // `way` is a fraction of the length, from 0 to 1; larger values wrap around.
    Vec2 At(float way) const;
    Vec2 DirectionAt(float way) const;  // a unit vector, or zero where the tangent is zero
    float Length() const { return length; }
    Vec2 operator()(float way) const { return At(way); }  // for animations

    const std::vector<Vec2>& Points() const { return points; }
    int CurveCount() const { return static_cast<int>(curves.size()); }

    // --- editing

    void MovePoint(int index, Vec2 to);  // moving a joint also moves its handles
    void SetJoint(int index, BezierControlPointMode kind);
    void AddCurve(Vec2 handle1, Vec2 handle2, Vec2 to);
    void RemoveCurve(int index);  // the only curve is never removed
    bool Loops() const { return loops; }
    void SetLoops(bool value);  // adds or removes a closing curve

private:
    struct Spot {
        const BezierCurve* Curve;
        float T;
    };
    Spot SpotAt(float way) const;
    void Straighten(int index);
    void Measure();

    std::vector<Vec2> points;
    std::vector<BezierControlPointMode> joints;  // one per joint
    bool loops = false;
    std::vector<BezierCurve> curves;
    float length = 0;
};
