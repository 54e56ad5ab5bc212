// Vectors, rectangles, colours and transforms. In the world and on the canvas y points up; angles are in degrees,
// counter-clockwise.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "base/math/numbers.h"

struct Vec2 {
    float X = 0, Y = 0;

    constexpr Vec2 operator-() const { return {-X, -Y}; }
    constexpr Vec2& operator+=(Vec2 b) {
        X += b.X;
        Y += b.Y;
        return *this;
    }
    constexpr Vec2& operator-=(Vec2 b) {
        X -= b.X;
        Y -= b.Y;
        return *this;
    }
    constexpr Vec2& operator*=(float k) {
        X *= k;
        Y *= k;
        return *this;
    }
    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr Vec2 operator*(Vec2 a, float k) { return {a.X * k, a.Y * k}; }
    friend constexpr Vec2 operator*(float k, Vec2 a) { return a * k; }
    friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.X * b.X, a.Y * b.Y}; }
    friend constexpr Vec2 operator/(Vec2 a, float k) { return {a.X / k, a.Y / k}; }
    friend constexpr bool operator==(Vec2, Vec2) = default;
};

struct Vec3 {
    float X = 0, Y = 0, Z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z) : X(x), Y(y), Z(z) {}
    constexpr explicit Vec3(Vec2 xy, float z = 0) : X(xy.X), Y(xy.Y), Z(z) {}

    constexpr Vec2 XY() const { return {X, Y}; }
    constexpr Vec3& operator+=(Vec3 b) {
        X += b.X;
        Y += b.Y;
        Z += b.Z;
        return *this;
    }
    friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
    friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
    friend constexpr Vec3 operator*(Vec3 a, float k) { return {a.X * k, a.Y * k, a.Z * k}; }
    friend constexpr bool operator==(Vec3, Vec3) = default;
};

inline float Length(Vec2 v) { return std::hypot(v.X, v.Y); }
inline float Length(Vec3 v) { return std::hypot(v.X, v.Y, v.Z); }
inline float Distance(Vec2 a, Vec2 b) { return Length(b - a); }
inline float Distance(Vec3 a, Vec3 b) { return Length(b - a); }

constexpr float Dot(Vec2 a, Vec2 b) { return a.X * b.X + a.Y * b.Y; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X}; }
constexpr float LengthSquared(Vec2 v) { return Dot(v, v); }

// The unit vector for an angle: 0 is right, 90 is up.
inline Vec2 Heading(float degrees) {
    const float turn = degrees * 0.017453292f;
    return {std::cos(turn), std::sin(turn)};
}

// Applies a function to each coordinate of one or more points: PerAxis([](auto x) { return std::abs(x); }, point)
template <class F, class Point, class... Others>
constexpr Point PerAxis(F run, Point a, Others... others) {
    if constexpr (requires { a.Z; }) {
        return {run(a.X, others.X...), run(a.Y, others.Y...), run(a.Z, others.Z...)};
    } else {
        return {run(a.X, others.X...), run(a.Y, others.Y...)};
    }
}
// The component-wise minimum and maximum of two points.
template <class Point>
constexpr Point LowCorner(Point a, Point b) {
    return PerAxis([](auto x, auto y) { return std::min(x, y); }, a, b);
}
template <class Point>
constexpr Point HighCorner(Point a, Point b) {
    return PerAxis([](auto x, auto y) { return std::max(x, y); }, a, b);
}

// Not clamped: eases and curves may leave 0 to 1.
template <class T>
constexpr T Lerp(T a, T b, float t) {
    return a + (b - a) * t;
}

// The inverse of Lerp, clamped to the range 0 to 1.
constexpr float InverseLerp(float from, float to, float value) {
    return std::clamp(Ratio(value - from, to - from), 0.0f, 1.0f);
}

// Moves by at most `step` without overshooting. A negative step moves away from the target.
template <class Point>
Point MoveTowards(Point from, Point to, float step) {
    const float way = Distance(from, to);
    return way <= std::max(step, 0.0f) ? to : Lerp(from, to, step / way);
}

// Projects a point onto a line: 0 at `from`, 1 at `to`. Lerp(from, to, Along(from, to, place)) is the nearest point on
// the line.
constexpr float Along(Vec2 from, Vec2 to, Vec2 place) {
    return Ratio(Dot(place - from, to - from), LengthSquared(to - from));
}

// The average of a list of points, or the origin if it is empty.
template <class List>
constexpr auto MeanOf(const List& places) {
    typename List::value_type sum{};
    for (const auto& place : places) sum += place;
    return places.empty() ? sum : sum * (1 / static_cast<float>(places.size()));
}
// The length of the polyline through the points.
template <class List>
float PathLength(const List& places) {
    float length = 0;
    for (std::size_t i = 1; i < places.size(); ++i) length += Distance(places[i - 1], places[i]);
    return length;
}

struct Rect {
    Vec2 Min, Max;

    static constexpr Rect Around(Vec2 centre, Vec2 size) { return {centre - size * 0.5f, centre + size * 0.5f}; }

    constexpr Vec2 Size() const { return Max - Min; }
    constexpr float Width() const { return Max.X - Min.X; }
    constexpr float Height() const { return Max.Y - Min.Y; }
    constexpr Vec2 Centre() const { return (Min + Max) * 0.5f; }
    constexpr bool Contains(Vec2 p) const { return p.X >= Min.X && p.X <= Max.X && p.Y >= Min.Y && p.Y <= Max.Y; }
    constexpr bool Overlaps(const Rect& b) const {
        return Min.X < b.Max.X && Max.X > b.Min.X && Min.Y < b.Max.Y && Max.Y > b.Min.Y;
    }
    constexpr Vec2 Clamp(Vec2 p) const { return {std::clamp(p.X, Min.X, Max.X), std::clamp(p.Y, Min.Y, Max.Y)}; }
    constexpr Rect Joined(const Rect& b) const { return {LowCorner(Min, b.Min), HighCorner(Max, b.Max)}; }
    constexpr Rect Joined(Vec2 p) const { return Joined(Rect{p, p}); }
    // The intersection. It is only meaningful if the rectangles overlap.
    constexpr Rect Common(const Rect& b) const { return {HighCorner(Min, b.Min), LowCorner(Max, b.Max)}; }
    constexpr Rect Grown(float by) const { return {Min - Vec2{by, by}, Max + Vec2{by, by}}; }
    friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    static constexpr Color FromHex(std::uint32_t rrggbbaa) {
        const auto part = [=](int shift) { return static_cast<float>(rrggbbaa >> shift & 0xFF) / 255.0f; };
        return {part(24), part(16), part(8), part(0)};
    }
    constexpr Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    constexpr Color Saturated(float amount) const {  // 0 is grey, 1 is unchanged, more is stronger
        const float grey = 0.3f * R + 0.59f * G + 0.11f * B;
        return Lerp(Color{grey, grey, grey, A}, *this, amount);
    }
    friend constexpr Color operator+(Color a, Color b) { return {a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A}; }
    friend constexpr Color operator-(Color a, Color b) { return {a.R - b.R, a.G - b.G, a.B - b.B, a.A - b.A}; }
    friend constexpr Color operator*(Color a, float k) { return {a.R * k, a.G * k, a.B * k, a.A * k}; }
    friend constexpr Color operator*(Color a, Color b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }
    friend constexpr bool operator==(Color, Color) = default;
};

// A 2D affine transform from local to parent space: x' = A x + C y + X, y' = B x + D y + Y.
struct Affine {
    float A = 1, B = 0, C = 0, D = 1, X = 0, Y = 0;

    static Affine Placed(Vec2 at, float degrees = 0, Vec2 scale = {1, 1}) {
        const float turn = degrees * 0.017453292f, cos = degrees == 0 ? 1 : std::cos(turn),
                    sin = degrees == 0 ? 0 : std::sin(turn);
        return {cos * scale.X, sin * scale.X, -sin * scale.Y, cos * scale.Y, at.X, at.Y};
    }
    constexpr Vec2 operator*(Vec2 p) const { return {A * p.X + C * p.Y + X, B * p.X + D * p.Y + Y}; }
    constexpr Affine operator*(const Affine& in) const {
        return {A * in.A + C * in.B, B * in.A + D * in.B,     A * in.C + C * in.D,
                B * in.C + D * in.D, A * in.X + C * in.Y + X, B * in.X + D * in.Y + Y};
    }
    // The axis-aligned bounding box of the transformed rectangle.
    constexpr Rect Around(const Rect& r) const {
        const Vec2 centre = *this * r.Centre(), half = r.Size() * 0.5f;
        const Vec2 reach{Abs(A * half.X) + Abs(C * half.Y), Abs(B * half.X) + Abs(D * half.Y)};
        return {centre - reach, centre + reach};
    }
    // The determinant: the area of a transformed unit square, negative if mirrored.
    constexpr float Area() const { return A * D - B * C; }
    // A singular transform has no inverse; the result then maps everything to the origin.
    constexpr Affine Inverse() const {
        const float k = Area() == 0 ? 0 : 1 / Area();
        return {D * k, -B * k, -C * k, A * k, (C * Y - D * X) * k, (B * X - A * Y) * k};
    }
    friend constexpr bool operator==(const Affine&, const Affine&) = default;
};
