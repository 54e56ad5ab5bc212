/*
 * Follows and edits a chain of cubic curves that share their joints. The points and joint kinds
 * are the source, while the curves and total length are derived from them, so each edit changes
 * the points, lets Straighten restore the joint's constraint and ends with Measure. Lookups go
 * through SpotAt, which turns a fraction of the length into a curve and its t.
 */
#include "base/geometry/bezier_spline.h"

#include "base/core/error.h"

// 4 points have 2 joints and 7 have 3. The joints start as Free, the enum's zero value.
BezierSpline::BezierSpline(std::vector<Vec2> given) : points(std::move(given)), joints((points.size() + 2) / 3) {
    if (points.size() < 4 || points.size() % 3 != 1) Fail<ArgumentError>("{} points make no path", points.size());
    Measure();
}

// Each curve copies its four points, so a change to the points shows only after this. It also
// invalidates the pointer in an earlier Spot.
void BezierSpline::Measure() {
    curves.clear();
    length = 0;
    for (std::size_t i = 0; i + 3 < points.size(); i += 3) {
        curves.emplace_back(points[i], points[i + 1], points[i + 2], points[i + 3]);
        length += curves.back().Length();
    }
}

BezierSpline::Spot BezierSpline::SpotAt(float way) const {
    // Exactly 1 stays at the end instead of wrapping to the start; 2.25 becomes 0.25. Negative
    // values are clamped to 0.
    if (way > 1 + 1e-6f) way -= std::floor(way);
    float distance = std::clamp(way, 0.0f, 1.0f) * length;
    auto curve = curves.begin();
    // With curves of length 10 and 30, a way of 0.5 is distance 20, which leaves 10 on the second.
    // Stopping at the last curve absorbs rounding errors.
    for (; curve + 1 != curves.end() && distance > curve->Length(); ++curve) distance -= curve->Length();
    return {&*curve, curve->ProgressAt(distance)};
}

Vec2 BezierSpline::At(float way) const {
    const Spot spot = SpotAt(way);
    return spot.Curve->At(spot.T);
}

Vec2 BezierSpline::DirectionAt(float way) const {
    const Spot spot = SpotAt(way);
    const Vec2 tangent = spot.Curve->TangentAt(spot.T);
    const float size = ::Length(tangent);
    return size > 1e-5f ? tangent / size : Vec2{};
}

// --- editing

void BezierSpline::MovePoint(int index, Vec2 to) {
    const int last = static_cast<int>(points.size()) - 1;
    const Vec2 moved = to - points.at(static_cast<std::size_t>(index));
    if (index % 3 == 0) {
        const bool isSeam = loops && (index == 0 || index == last);
        // In a loop the first and last point are the same place and must move together.
        if (isSeam) points[0] = points[static_cast<std::size_t>(last)] = to;
        // At the end of an open path one of these lies outside the points and is skipped below.
        const int handles[] = {isSeam ? last - 1 : index - 1, isSeam ? 1 : index + 1};
        for (const int handle : handles) {
            if (handle >= 0 && handle <= last) points[static_cast<std::size_t>(handle)] += moved;
        }
    }
    points[static_cast<std::size_t>(index)] = to;
    Straighten(index);
    Measure();
}

void BezierSpline::SetJoint(int index, BezierControlPointMode kind) {
    // Points 2, 3 and 4 belong to joint 1: the joint and the handles on either side.
    joints.at(static_cast<std::size_t>((index + 1) / 3)) = kind;
    if (loops && (index <= 1 || index + 2 >= static_cast<int>(points.size()))) joints.front() = joints.back() = kind;
    Straighten(index);
    Measure();
}

// Applies the joint's constraint: the given handle stays, and the opposite one is adjusted.
void BezierSpline::Straighten(int index) {
    const int last = static_cast<int>(points.size()) - 1, joint = (index + 1) / 3 * 3;
    const BezierControlPointMode kind = joints[static_cast<std::size_t>(joint / 3)];
    const bool isEnd = joint == 0 || joint == last;
    if (kind == BezierControlPointMode::Free || (isEnd && !loops)) return;

    // The handle before the joint stays, unless the one after it was given. At the seam of a loop,
    // these are the last but one point and point 1.
    int stays = isEnd ? last - 1 : joint - 1, follows = isEnd ? 1 : joint + 1;
    if (index == joint + 1) std::swap(stays, follows);
    const Vec2 centre = points[static_cast<std::size_t>(joint)];
    Vec2& other = points[static_cast<std::size_t>(follows)];
    Vec2 across = centre - points[static_cast<std::size_t>(stays)];
    // Aligned keeps the other handle's own distance: with the centre at 0, one handle at -2 and
    // the other 5 away, the other lands at 5. Mirrored would put it at 2.
    if (kind == BezierControlPointMode::Aligned) {
        const float size = ::Length(across);
        across = size > 1e-5f ? across * (Distance(centre, other) / size) : Vec2{};
    }
    other = centre + across;
}

void BezierSpline::AddCurve(Vec2 handle1, Vec2 handle2, Vec2 to) {
    points.insert(points.end(), {handle1, handle2, to});
    joints.push_back(joints.back());
    if (loops) {
        points.front() = to;
        joints.back() = joints.front();
        Straighten(0);
    }
    Measure();
}

void BezierSpline::RemoveCurve(int index) {
    if (CurveCount() < 2 || index < 0 || index >= CurveCount()) return;
    // Takes the curve's two handles and its end joint, so the next curve then begins at this one's
    // start.
    const auto first = points.begin() + index * 3 + 1;
    points.erase(first, first + 3);
    joints.erase(joints.begin() + index + 1);
    if (loops) {
        points.back() = points.front();
        joints.back() = joints.front();
        Straighten(0);
    }
    Measure();
}

void BezierSpline::SetLoops(bool value) {
    if (loops == value) return;
    const Vec2 first = points.front(), last = points.back();
    if (value) {
        // `loops` is still false here, so AddCurve only appends.
        AddCurve(Lerp(last, first, 0.4f), Lerp(last, first, 0.6f), first);
        joints.back() = joints.front();
    }
    // Cleared before RemoveCurve, which would otherwise pull the new last point onto the first.
    loops = value;
    if (!value) RemoveCurve(CurveCount() - 1);
    Straighten(0);
    Measure();
}
