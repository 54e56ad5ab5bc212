// Places on a grid, and the four ways from each to the next.
#pragma once

#include <cmath>

#include "base/math.h"

struct GridPoint {
    int X = 0, Y = 0;

    constexpr explicit operator Vec2() const { return {static_cast<float>(X), static_cast<float>(Y)}; }
    friend constexpr GridPoint operator+(GridPoint a, GridPoint b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr GridPoint operator-(GridPoint a, GridPoint b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr bool operator==(GridPoint, GridPoint) = default;
};

template <class F>
void Fields(F& f, GridPoint& p) {
    f("x", p.X), f("y", p.Y);
}

// Counter-clockwise: each is a quarter turn on from the one before.
enum class CardinalDirection { Right, Up, Left, Down };
constexpr CardinalDirection CardinalDirections[] = {CardinalDirection::Right, CardinalDirection::Up,
                                                    CardinalDirection::Left, CardinalDirection::Down};

constexpr CardinalDirection Turned(CardinalDirection direction, int quarters) {  // below 0: clockwise
    return static_cast<CardinalDirection>((static_cast<int>(direction) + quarters) & 3);
}
constexpr float AngleOf(CardinalDirection direction) { return static_cast<float>(direction) * 90; }

// Of a GridPoint or a Vec2: what was drawn facing right then faces that way.
template <class Point>
constexpr Point Turned(Point point, CardinalDirection direction) {
    for (int i = 0; i < static_cast<int>(direction); ++i) point = {-point.Y, point.X};
    return point;
}
constexpr GridPoint StepTo(CardinalDirection direction) { return Turned(GridPoint{1, 0}, direction); }

// The one it mostly goes to; the diagonals are up or down.
template <class Point>
constexpr CardinalDirection DirectionOf(Point way) {
    const auto size = [](auto value) { return value < 0 ? -value : value; };
    if (size(way.X) > size(way.Y)) return way.X > 0 ? CardinalDirection::Right : CardinalDirection::Left;
    return way.Y > 0 ? CardinalDirection::Up : CardinalDirection::Down;
}

// Side by side, not across a corner.
constexpr bool AreNeighbours(GridPoint a, GridPoint b) { return b - a == StepTo(DirectionOf(b - a)); }

inline GridPoint Floor(Vec2 place) {
    return {static_cast<int>(std::floor(place.X)), static_cast<int>(std::floor(place.Y))};
}
