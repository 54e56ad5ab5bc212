/*
 * Builds visual effects by rewriting or appending quads in a caller's vector. Outline, gradient
 * and shine work on the quads from an index to the end, so they must run before unrelated quads
 * are appended. Gradient and shine share one pattern: a ruler turns places into positions along a
 * direction, the quads are cut wherever the effect bends, and then each vertex gets its value. The
 * outline makes shifted copies instead, and the veil appends new geometry around a hole.
 */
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
        // The extent of the box along the direction. A box of 200 x 100 has a length of 200 at 0
        // degrees and 100 at 90 degrees; slanted directions reach exactly from corner to corner.
        Length = 2 * (std::abs(half.X * Direction.X) + std::abs(half.Y * Direction.Y));
        Start = Dot(box.Centre(), Direction) - Length / 2;
        // An empty box would otherwise lead to a division by zero.
        if (Length <= 0) Length = 1;
    }
    float operator()(Vec2 p) const { return (Dot(p, Direction) - Start) / Length; }
};

// Splits the quads at these marks, so that vertex interpolation can represent piecewise linear values.
void CutAt(std::vector<Quad>& quads, std::size_t first, const Ruler& ruler, std::span<const float> marks) {
    // The pieces are appended behind this end while the loop runs, and the uncut quads are erased
    // afterwards. The pieces thus keep the drawing order of the quads they come from.
    const std::size_t end = quads.size();
    for (std::size_t i = first; i < end; ++i) {
        CutQuad rest(quads[i]);
        // Each mark cuts what the marks before it left over, so callers pass the marks in
        // ascending order.
        for (const float mark : marks) rest.CutOff([&](Vec2 p) { return ruler(p) - mark; }).AddTo(quads);
        rest.AddTo(quads);
    }
    quads.erase(quads.begin() + static_cast<std::ptrdiff_t>(first), quads.begin() + static_cast<std::ptrdiff_t>(end));
}

}  // namespace

void SpreadOutline(std::span<Quad> outline, float width) {
    constexpr float Cos30 = 0.8660254f;
    static constexpr Vec2 Directions[OutlineCopies] = {{1, 0},          {Cos30, 0.5f},  {0.5f, Cos30},  {0, 1},
                                                       {-0.5f, Cos30},  {-Cos30, 0.5f}, {-1, 0},        {-Cos30, -0.5f},
                                                       {-0.5f, -Cos30}, {0, -1},        {0.5f, -Cos30}, {Cos30, -0.5f}};
    const std::size_t count = outline.size() / OutlineCopies;
    for (std::size_t i = 0; i < count; ++i) {
        // A copy by value, because the first round of the inner loop overwrites this very element.
        const Quad silhouette = outline[i];
        for (std::size_t copy = 0; copy < OutlineCopies; ++copy) {
            const Vec2 shift = Directions[copy] * width;
            // Copies are grouped by direction, not by quad: with 3 silhouettes, number 1 goes to
            // 1, 4, 7 and so on up to 34. Silhouettes that are still to be read lie below `count`
            // and are not touched early.
            Quad& quad = outline[copy * count + i] = silhouette;
            for (int corner = 0; corner < 4; ++corner) {
                quad.Corners[corner].Place = silhouette.Corners[corner].Place + shift;
            }
        }
    }
}

void AddOutline(std::vector<Quad>& quads, std::size_t first, float width, Tint tint) {
    // The copies go behind the originals. Working in place spares a pulsing outline an allocation in every frame.
    const std::size_t count = quads.size() - first, originals = first + count * OutlineCopies;
    // With first = 10 and 3 quads, the outline takes 10 to 45 and the originals move to 46 to 48.
    // Earlier quads are drawn first, which puts the outline behind.
    quads.resize(originals + count);
    for (std::size_t i = 0; i < count; ++i) {
        quads[originals + i] = quads[first + i];
        for (Vertex& v : quads[first + i].Corners) {
            // The outline fades along with the vertex it surrounds.
            v.Tint = tint.Faded(static_cast<float>(v.Tint.A) / 255);
            if (v.Shading == Shading::Picture) {
                // Second is also where Shine stores its light. Vertices with another shading keep
                // both values.
                v.First = 0;
                v.Second = 255;
            }
        }
    }
    SpreadOutline(std::span(quads).subspan(first, count * OutlineCopies), width);
}

void Colour(std::vector<Quad>& quads, std::size_t first, const Gradient& gradient, const Rect& over, float degrees) {
    const Ruler ruler(over, degrees);
    std::vector<float> marks;
    for (const GradientKey& key : gradient.Keys) {
        // Keys at 0 and 1 lie on the edges of the box and need no cut. Keys at 0, 0.4 and 1 give
        // the single mark 0.4.
        if (key.Time > 0 && key.Time < 1) marks.push_back(key.Time);
    }
    if (!marks.empty()) CutAt(quads, first, ruler, marks);
    // The size is read after cutting, so the new pieces are coloured too.
    for (std::size_t i = first; i < quads.size(); ++i) {
        for (Vertex& v : quads[i].Corners) v.Tint = v.Tint * Tint(gradient(ruler(v.Place)));
    }
}

void Shine(std::vector<Quad>& quads, std::size_t first, const Rect& over, float at, float strength) {
    if (at <= 0 || at >= 1) return;
    constexpr float Slant = -25, Half = 0.15f;  // of the band's width, in lengths of the box
    const Ruler ruler(over, Slant);
    // The band's centre starts and ends half a width outside the box: it runs from -0.15 to 1.15,
    // and is 0.5 when `at` is 0.5.
    const float middle = Lerp(-Half, 1 + Half, at);
    CutAt(quads, first, ruler, std::array{middle - Half, middle, middle + Half});
    for (std::size_t i = first; i < quads.size(); ++i) {
        for (Vertex& v : quads[i].Corners) {
            // A triangle that is 1 in the middle and 0 at both edges. With the middle at 0.5 and a
            // strength of 0.6, position 0.425 is half way to the edge and gets 0.3. The three cuts
            // put vertices at the edges and the peak.
            const float light = std::max(0.0f, 1 - std::abs(ruler(v.Place) - middle) / Half) * strength;
            // The maximum keeps a stronger light that is already there, such as that of an
            // outline.
            if (v.Shading == Shading::Picture) v.Second = std::max(v.Second, Tint::Byte(light));
        }
    }
}

void AddVeil(std::vector<Quad>& quads, const Picture& white, const Rect& hole, float radius, float softness,
             Tint tint) {
    constexpr std::size_t Steps = 12;  // in each corner
    constexpr std::size_t SpokesPerCorner = Steps + 1, Spokes = 4 * SpokesPerCorner;
    static const auto Directions = [] {
        std::array<Vec2, Spokes> all;
        for (std::size_t i = 0; i < Spokes; ++i) {
            const std::size_t corner = i / SpokesPerCorner, step = i % SpokesPerCorner;
            // Each corner covers 90 degrees including both ends, so the last spoke of one corner
            // and the first of the next are parallel. The quad between them forms the straight
            // side of the hole.
            all[i] = Heading((static_cast<float>(corner) + static_cast<float>(step) / Steps) * 90);
        }
        return all;
    }();
    constexpr float Far = 10000;
    // A larger radius would make the corners overlap: a hole of 100 x 40 allows at most 20.
    radius = std::min({radius, hole.Width() / 2, hole.Height() / 2});
    const Rect corners = hole.Grown(-radius);
    // The order follows the headings: the first quarter turn belongs to the corner with the
    // largest X and Y.
    const Vec2 centres[] = {corners.Max, {corners.Min.X, corners.Max.Y}, corners.Min, {corners.Max.X, corners.Min.Y}};

    const PageRect on = white.Area.Use();
    // All vertices sample the same point in the middle of the white picture, so only the tint
    // varies across the veil.
    const Vertex full{.U = static_cast<std::uint16_t>((on.U0 + on.U1) / 2),
                      .V = static_cast<std::uint16_t>((on.V0 + on.V1) / 2),
                      .Layer = on.Layer,
                      .Tint = tint};
    Vertex clear = full;
    clear.Tint = tint.Faded(0);

    // Each spoke crosses three rings: the hole's edge, where the veil is full, and far outside.
    const auto spoke = [&](std::size_t i) {
        const Vec2 centre = centres[i / SpokesPerCorner], out = Directions[i];
        return std::array{centre + out * radius, centre + out * (radius + softness), centre + out * Far};
    };
    const auto add = [&](const Quad& look, const std::array<Vec2, 4>& places) {
        Quad& quad = quads.emplace_back(look);
        for (std::size_t corner = 0; corner < 4; ++corner) quad.Corners[corner].Place = places[corner];
    };
    const Quad soft{clear, full, full, clear}, solid{full, full, full, full};
    std::array last = spoke(0);
    // The last round wraps to spoke 0 and closes the ring. 52 spokes give 104 quads, a soft and a
    // solid one for each gap.
    for (std::size_t i = 1; i <= Spokes; ++i) {
        const std::array next = spoke(i % Spokes);
        add(soft, {last[0], last[1], next[1], next[0]});
        add(solid, {last[1], last[2], next[2], next[1]});
        last = next;
    }
}
