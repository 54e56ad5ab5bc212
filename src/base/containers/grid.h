// Grid points and directions. A grid point is the lower left corner of its cell.
#pragma once

#include <cmath>
#include <vector>

#include "base/math/math.h"

struct GridPoint {
    int X = 0, Y = 0;

    constexpr explicit operator Vec2() const { return {static_cast<float>(X), static_cast<float>(Y)}; }
    friend constexpr GridPoint operator+(GridPoint a, GridPoint b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr GridPoint operator-(GridPoint a, GridPoint b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr bool operator==(GridPoint, GridPoint) = default;
};

template <class F>
void Fields(F& f, GridPoint& p) {
    f("x", p.X);
    f("y", p.Y);
}

// A grid point with a height level.
struct GridPoint3 {
    int X = 0, Y = 0, Z = 0;

    constexpr explicit operator Vec3() const {
        return {static_cast<float>(X), static_cast<float>(Y), static_cast<float>(Z)};
    }
    friend constexpr GridPoint3 operator+(GridPoint3 a, GridPoint3 b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
    friend constexpr GridPoint3 operator-(GridPoint3 a, GridPoint3 b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
    friend constexpr bool operator==(GridPoint3, GridPoint3) = default;
};

// The cell that contains a position. ToGrid(place, std::nearbyint) gives the nearest corner instead.
inline GridPoint ToGrid(Vec2 place, float (*toWhole)(float) = std::floor) {
    return {static_cast<int>(toWhole(place.X)), static_cast<int>(toWhole(place.Y))};
}

// --- directions, counter-clockwise in quarter turns

enum class CardinalDirection { Right, Up, Left, Down };
constexpr CardinalDirection CardinalDirections[] = {CardinalDirection::Right, CardinalDirection::Up,
                                                    CardinalDirection::Left, CardinalDirection::Down};

// The diagonal directions, counter-clockwise.
enum class OrdinalDirection { TopRight, TopLeft, BottomLeft, BottomRight };

constexpr CardinalDirection Turned(CardinalDirection direction, int quarters) {  // negative: clockwise
    return static_cast<CardinalDirection>((static_cast<int>(direction) + quarters) & 3);
}
constexpr float AngleOf(CardinalDirection direction) { return static_cast<float>(direction) * 90; }
constexpr float AngleOf(OrdinalDirection direction) { return static_cast<float>(direction) * 90 + 45; }
constexpr bool IsUpright(CardinalDirection direction) { return static_cast<int>(direction) % 2 == 1; }

// Rotates a GridPoint or Vec2 about the origin so that "right" becomes the given direction.
template <class Point>
constexpr Point Turned(Point point, CardinalDirection direction) {
    for (int i = 0; i < static_cast<int>(direction); ++i) point = {-point.Y, point.X};
    return point;
}
constexpr GridPoint StepTo(CardinalDirection direction) { return Turned(GridPoint{1, 0}, direction); }

// The point's coordinate along the direction, for use as a sort key.
constexpr int Reach(GridPoint place, CardinalDirection direction) {
    return place.X * StepTo(direction).X + place.Y * StepTo(direction).Y;
}

// The direction closest to a vector. Exact diagonals count as up or down.
template <class Point>
constexpr CardinalDirection DirectionOf(Point way) {
    if (Abs(way.X) > Abs(way.Y)) return way.X > 0 ? CardinalDirection::Right : CardinalDirection::Left;
    return way.Y > 0 ? CardinalDirection::Up : CardinalDirection::Down;
}

// True for cells that share a side; diagonal cells are not neighbours.
constexpr bool AreNeighbours(GridPoint a, GridPoint b) { return b - a == StepTo(DirectionOf(b - a)); }

// --- areas

struct GridRect {
    GridPoint Min, Max;

    constexpr explicit operator Rect() const { return {Vec2(Min), Vec2(Max)}; }
    constexpr GridRect Joined(GridPoint p) const { return {LowCorner(Min, p), HighCorner(Max, p)}; }
    std::vector<GridPoint> Cells() const {  // row by row, the lowest first
        std::vector<GridPoint> cells;
        for (int y = Min.Y; y < Max.Y; ++y) {
            for (int x = Min.X; x < Max.X; ++x) cells.push_back({x, y});
        }
        return cells;
    }
    friend constexpr bool operator==(const GridRect&, const GridRect&) = default;
};

// The midpoint of a side, moved outwards by `outside`.
constexpr Vec2 SideOf(const Rect& rect, CardinalDirection side, float outside = 0) {
    return rect.Centre() + Vec2(StepTo(side)) * (rect.Size() * 0.5f + Vec2{outside, outside});
}
