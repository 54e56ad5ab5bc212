// A path of curves that join, followed at an even speed however far apart its points lie.
//
//     const Spline path({{0, 0}, {40, 60}, {120, 60}, {160, 0}});
//     boat.SetLocalPosition(path.At(0.25f));  // after a quarter of its length
//
// Point 0, 3, 6 ... are joints, the others the handles between them.
#pragma once

#include <vector>

#include "base/geometry/bezier.h"

class Spline {
public:
    // How the two handles at a joint hang together: not at all, in one line, or as mirror images.
    enum class Joint { Free, Aligned, Mirrored };

    explicit Spline(std::vector<Vec2> points = {{0, 0}, {4, 0}, {6, 0}, {10, 0}});

    // From 0 to 1; farther on it begins anew.
    Vec2 At(float way) const;
    Vec2 DirectionAt(float way) const;  // one unit long, or nothing where the path stands still
    float Length() const { return length; }
    Vec2 operator()(float way) const { return At(way); }  // for animations

    const std::vector<Vec2>& Points() const { return points; }
    int CurveCount() const { return static_cast<int>(curves.size()); }

    // --- editing

    void MovePoint(int index, Vec2 to);  // a joint takes its handles along
    void SetJoint(int index, Joint kind);
    void AddCurve(Vec2 handle1, Vec2 handle2, Vec2 to);
    void RemoveCurve(int index);  // one always stays
    bool Loops() const { return loops; }
    void SetLoops(bool value);  // closes it with one more curve, or takes that away

private:
    struct Spot {
        const BezierCurve* On;
        float T;
    };
    Spot SpotAt(float way) const;
    void Straighten(int index);
    void Measure();

    std::vector<Vec2> points;
    std::vector<Joint> joints;  // one for each point of the path, not for its handles
    bool loops = false;
    std::vector<BezierCurve> curves;
    float length = 0;
};
