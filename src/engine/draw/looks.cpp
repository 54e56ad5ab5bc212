#include "engine/draw/looks.h"

#include <array>

#include "base/math/curve.h"
#include "engine/draw/picture.h"

namespace {

// Measures positions along a direction: 0 where the box begins, 1 where it ends.
struct Ruler {
    Vec2 Direction;
    float Start = 0, Length = 1;

    Ruler(const Rect& box, float degrees) : Direction(Heading(degrees)) {
        const Vec2 half = box.Size() * 0.5f;
        Length = 2 * (std::abs(half.X * Direction.X) + std::abs(half.Y * Direction.Y));
        Start = Dot(box.Centre(), Direction) - Length / 2;
        if (Length <= 0) Length = 1;
    }
    float operator()(Vec2 p) const { return (Dot(p, Direction) - Start) / Length; }
};

// What parallel cuts leave of a quad. It lives on the stack, because a shine cuts its quads in every frame.
struct Shape {
    std::array<Vertex, 12> Corners;
    std::size_t Count = 0;

    void Add(const Vertex& corner) { Corners.at(Count++) = corner; }
};

// Splits a polygon at the mark. Returns the part before it and leaves the rest in `shape`.
Shape CutOff(Shape& shape, const Ruler& ruler, float mark) {
    Shape before, after;
    for (std::size_t i = 0; i < shape.Count; ++i) {
        const Vertex &a = shape.Corners[i], &b = shape.Corners[(i + 1) % shape.Count];
        const float from = ruler(a.Place) - mark, to = ruler(b.Place) - mark;
        if (from <= 0) before.Add(a);
        if (from >= 0) after.Add(a);
        if (from * to < 0) {
            const Vertex border = Between(a, b, from / (from - to));
            before.Add(border);
            after.Add(border);
        }
    }
    shape = after;
    return before;
}

void AddShape(std::vector<Quad>& quads, const Shape& shape) {
    const auto& corners = shape.Corners;
    for (std::size_t i = 1; i + 1 < shape.Count; i += 2) {
        quads.push_back({corners[0], corners[i], corners[i + 1], corners[std::min(i + 2, shape.Count - 1)]});
    }
}

// Splits the quads at these marks, so that vertex interpolation can represent piecewise linear values.
void CutAt(std::vector<Quad>& quads, std::size_t first, const Ruler& ruler, std::span<const float> marks) {
    const std::size_t end = quads.size();
    for (std::size_t i = first; i < end; ++i) {
        Shape shape;
        for (const Vertex& corner : quads[i].Corners) shape.Add(corner);
        for (const float mark : marks) AddShape(quads, CutOff(shape, ruler, mark));
        AddShape(quads, shape);
    }
    quads.erase(quads.begin() + static_cast<std::ptrdiff_t>(first), quads.begin() + static_cast<std::ptrdiff_t>(end));
}

}  // namespace

void AddOutline(std::vector<Quad>& quads, std::size_t first, float width, Tint tint) {
    constexpr float Cos30 = 0.8660254f;
    constexpr Vec2 Directions[] = {{1, 0},  {Cos30, 0.5f},   {0.5f, Cos30},   {0, 1},  {-0.5f, Cos30}, {-Cos30, 0.5f},
                                   {-1, 0}, {-Cos30, -0.5f}, {-0.5f, -Cos30}, {0, -1}, {0.5f, -Cos30}, {Cos30, -0.5f}};
    // The copies go behind the originals. Working in place spares a pulsing outline an allocation in every frame.
    const std::size_t count = quads.size() - first, originals = first + count * std::size(Directions);
    quads.resize(originals + count);
    for (std::size_t i = 0; i < count; ++i) {
        Quad silhouette = quads[originals + i] = quads[first + i];
        for (Vertex& v : silhouette.Corners) {
            v.Tint = tint.Faded(static_cast<float>(v.Tint.A) / 255);
            if (v.Look == Look::Picture) {
                v.First = 0;
                v.Second = 255;
            }
        }
        for (std::size_t copy = 0; copy < std::size(Directions); ++copy) {
            Quad& quad = quads[first + copy * count + i] = silhouette;
            for (Vertex& v : quad.Corners) v.Place += Directions[copy] * width;
        }
    }
}

void Colour(std::vector<Quad>& quads, std::size_t first, const Gradient& gradient, const Rect& over, float degrees) {
    const Ruler ruler(over, degrees);
    std::vector<float> marks;
    for (const GradientKey& key : gradient.Keys) {
        if (key.Time > 0 && key.Time < 1) marks.push_back(key.Time);
    }
    if (!marks.empty()) CutAt(quads, first, ruler, marks);
    for (std::size_t i = first; i < quads.size(); ++i) {
        for (Vertex& v : quads[i].Corners) v.Tint = v.Tint * Tint(gradient(ruler(v.Place)));
    }
}

void Shine(std::vector<Quad>& quads, std::size_t first, const Rect& over, float at, float strength) {
    if (at <= 0 || at >= 1) return;
    constexpr float Slant = -25, Half = 0.15f;  // of the band's width, in lengths of the box
    const Ruler ruler(over, Slant);
    const float middle = Lerp(-Half, 1 + Half, at);
    CutAt(quads, first, ruler, std::array{middle - Half, middle, middle + Half});
    for (std::size_t i = first; i < quads.size(); ++i) {
        for (Vertex& v : quads[i].Corners) {
            const float light = std::max(0.0f, 1 - std::abs(ruler(v.Place) - middle) / Half) * strength;
            if (v.Look == Look::Picture) v.Second = std::max(v.Second, Tint::Byte(light));
        }
    }
}

void AddVeil(std::vector<Quad>& quads, const Picture& white, const Rect& hole, float radius, float softness,
             Tint tint) {
    constexpr int Steps = 12;  // in each corner
    constexpr float Far = 10000;
    radius = std::min({radius, hole.Width() / 2, hole.Height() / 2});
    const Rect corners = hole.Grown(-radius);
    const Vec2 centres[] = {corners.Max, {corners.Min.X, corners.Max.Y}, corners.Min, {corners.Max.X, corners.Min.Y}};

    const PageRect on = white.On.Use();
    const auto vertex = [&](Vec2 place, Tint color) {
        return Vertex{place,
                      static_cast<std::uint16_t>((on.U0 + on.U1) / 2),
                      static_cast<std::uint16_t>((on.V0 + on.V1) / 2),
                      on.Layer,
                      0,
                      0,
                      Look::Picture,
                      color};
    };
    // Three rings: the hole's edge, where the veil is full, and far outside.
    std::array<Vertex, 3> first{}, last{};
    for (int corner = 0; corner < 4; ++corner) {
        for (int step = 0; step <= Steps; ++step) {
            const Vec2 out = Heading((static_cast<float>(corner) + static_cast<float>(step) / Steps) * 90);
            const Vec2 centre = centres[corner];
            const std::array next = {vertex(centre + out * radius, tint.Faded(0)),
                                     vertex(centre + out * (radius + softness), tint),
                                     vertex(centre + out * Far, tint)};
            if (corner == 0 && step == 0) {
                first = next;
            } else {
                quads.push_back({last[0], last[1], next[1], next[0]});
                quads.push_back({last[1], last[2], next[2], next[1]});
            }
            last = next;
        }
    }
    quads.push_back({last[0], last[1], first[1], first[0]});
    quads.push_back({last[1], last[2], first[2], first[1]});
}
