/*
 * Turns a motion and a time into a pose. PostureOf reduces the time to a fraction of the period,
 * builds the matrix in drawing units with y down, and converts it to world units as its last step.
 * ReachOf samples PostureOf over one period to find the box that the sprite may cover. Lists
 * shorter than a kind needs are filled up by At, mostly with zeros.
 */
#include "engine/scene/motion.h"

#include <cmath>
#include <numbers>

#include "base/geometry/bezier_spline.h"
#include "base/geometry/svg.h"

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

float At(const std::vector<float>& list, std::size_t index, float missing = 0) {
    return index < list.size() ? list[index] : missing;
}

float TangentOf(float degrees) { return std::tan(degrees * Pi / 180); }

// The x scale that flips the sprite to face its direction of travel, with a quick turn at the ends.
float Facing(const Motion& motion, float way) { return motion.FacesForwards ? std::clamp(5 * way, -1.0f, 1.0f) : 1; }

Affine Sway(const Motion& motion, float degrees, float up = 0) {
    const float lean = TangentOf(degrees);
    // Maps x to x - lean * (y - pivot y), so the pivot's height stays put. At 45 degrees with the
    // pivot at -20, a point at -30 moves 10 to the right.
    return {1, 0, -lean, 1, lean * At(motion.Pivot, 1), -up};
}

struct Ride {
    Affine Moved;
    float Near;
};

Ride RideAt(const Motion& m, float turned) {
    const float pivotX = At(m.Pivot, 0), pivotY = At(m.Pivot, 1), fromX = At(m.From, 0), fromY = At(m.From, 1);
    const float start = std::atan2((fromY - pivotY) / m.Flat, fromX - pivotX);
    // Dividing by Flat undoes the squashing, so that the orbit is a circle here. With From 30
    // across and 10 down from the pivot and Flat 0.3, the radius is about 44.9. Flat must not be
    // zero.
    const float wide = std::hypot(fromX - pivotX, (fromY - pivotY) / m.Flat);
    const float angle = start + turned;
    const float x = pivotX + wide * std::cos(angle), near = wide * m.Flat * std::sin(angle);
    // The size is 1 at From. With Grow 0.01 and From 10 nearer than the pivot, it is 0.9 / 1.1,
    // about 0.82, at 10 behind.
    const float size = (1 + m.Grow * near) / (1 + m.Grow * (fromY - pivotY));
    const float lean = m.Lean * (x - fromX), width = size * Facing(m, std::sin(angle));
    const float hop = At(m.Amount, 0) * std::sin(4 * angle);
    // The offsets are chosen so that the point From lands on the orbit, whatever the size and
    // lean.
    return {{width, 0, lean, size, x - width * fromX - lean * fromY, pivotY + near - size * fromY - hop}, near};
}

}  // namespace

bool FromText(std::string_view text, PathText& path) {
    const std::optional<BezierSpline> read = ReadPath(text);
    // Unreadable text is kept with a null Parsed, and Follow then leaves the default pose.
    path = {std::string(text), read ? std::make_shared<const BezierSpline>(*read) : nullptr};
    return read || text.empty();
}

Rect ReachOf(const Motion& motion, const Rect& drawn) {
    constexpr int Samples = 64;
    Rect reach = drawn;
    for (int i = 0; i < Samples; ++i) {
        reach = reach.Joined(PostureOf(motion, motion.Period * i / Samples).Moved.Around(drawn));
    }
    // Add a margin, because the motion may reach slightly farther between two samples.
    return reach.Grown(0.05f * std::max(reach.Width(), reach.Height()));
}

Posture PostureOf(const Motion& m, double seconds) {
    // Whole turns are removed in double precision, because a float would lose the fraction after a
    // long time. Period 4 and phase 0.1 give 0.425 at 1.3 seconds.
    const double turns = seconds / m.Period + m.Phase;
    const float turn = static_cast<float>(turns - std::floor(turns)), angle = turn * 2 * Pi;
    const float amount = At(m.Amount, 0), pivotX = At(m.Pivot, 0), pivotY = At(m.Pivot, 1);
    const float sin = std::sin(angle), cos = std::cos(angle);

    Posture pose;
    Affine& moved = pose.Moved;
    switch (m.Kind) {
        case MotionKind::Sway:
            moved = Sway(m, amount * sin);
            break;
        case MotionKind::Wave:
            // Within a third of a turn the first sine makes three full swings and the second rises
            // from 0 and returns to it, so the wave starts and stops smoothly.
            moved = Sway(m, turn < 1.0f / 3 ? amount * std::sin(angle * 9) * std::sin(angle * 1.5f) : 0);
            break;
        case MotionKind::Flutter: {
            const float rise = TangentOf(amount * sin);
            moved = {1, rise, 0, 1, 0, -rise * pivotX};
            break;
        }
        case MotionKind::Spin:
            moved = {cos, sin, -sin, cos, pivotX - pivotX * cos + pivotY * sin, pivotY - pivotX * sin - pivotY * cos};
            break;
        case MotionKind::Bob:
            moved = Sway(m, amount / 2 * cos, amount * sin);
            break;
        case MotionKind::Drift: {
            const float width = Facing(m, cos);
            moved = {width, 0, 0, 1, pivotX - width * pivotX + amount * sin, At(m.Amount, 1) * std::sin(2 * angle)};
            break;
        }
        case MotionKind::Ride: {
            const Ride ride = RideAt(m, angle);
            moved = ride.Moved;
            pose.IsInFront = ride.Near >= 0;
            break;
        }
        case MotionKind::Rise: {
            const float size = At(m.Place, 2, 1), grown = size * (1 + m.Grow * turn);
            moved = {grown,
                     0,
                     0,
                     grown,
                     At(m.Place, 0) + amount * size * 0.15f * sin,
                     At(m.Place, 1) - amount * size * turn};
            // Zero at both ends of the period, which hides the jump back to the start.
            pose.Alpha = 0.7f * std::sin(turn * Pi);
            break;
        }
        case MotionKind::Blink: {
            const float size = At(m.Place, 2, 1);
            moved = {size, 0, 0, size, At(m.Place, 0), At(m.Place, 1)};
            pose.Alpha = amount * std::max(0.0f, sin);
            break;
        }
        case MotionKind::Follow: {
            if (!m.Path.Parsed) break;
            const Vec2 at = m.Path.Parsed->At(turn) - Vec2{At(m.From, 0), At(m.From, 1)};
            // Animals are drawn looking to the left.
            moved = {Facing(m, -m.Path.Parsed->DirectionAt(turn).X), 0, 0, 1, at.X, at.Y};
            break;
        }
    }
    // From the drawing's units, y down, to the world's.
    moved = {moved.A, -moved.B, -moved.C, moved.D, moved.X / 100, -moved.Y / 100};
    return pose;
}
