/*
 * Interpolates, moves, fades and clips quads on the CPU. ClipFrom works in two passes: it first
 * drops what lies outside and trims upright quads in place, then sends turned ones through
 * CutQuad, whose remaining polygon AddTo splits into quads again. New corners come from the Vertex
 * form of Between, so place, picture and colour are cut by the same fraction.
 */
#include "engine/draw/quad.h"

#include <bit>

namespace {

// The added half rounds to the nearest step. With t from 0 to 1 the sum cannot become negative:
// 3200 to 0 at t = 0.7 gives 960.
std::uint16_t Between(std::uint16_t a, std::uint16_t b, float t) {
    return static_cast<std::uint16_t>(static_cast<float>(a) + (static_cast<float>(b) - static_cast<float>(a)) * t +
                                      0.5f);
}
std::uint8_t Between(std::uint8_t a, std::uint8_t b, float t) {
    return static_cast<std::uint8_t>(Between(std::uint16_t{a}, std::uint16_t{b}, t));
}

// Clips the parallel edges a-b and c-d to the range from low to high.
void Cut(Vertex& a, Vertex& b, Vertex& c, Vertex& d, float from, float to, float low, float high) {
    const float length = to - from;
    // The second cut needs the original a and c, because its fraction counts from the uncut start:
    // an edge from 0 to 10 cut to 2..3 uses 0.2 and 0.3 of its full length.
    const Vertex firstA = a, firstC = c;
    if (from < low) {
        a = Between(a, b, (low - from) / length);
        c = Between(c, d, (low - from) / length);
    }
    if (to > high) {
        b = Between(firstA, b, (high - from) / length);
        d = Between(firstC, d, (high - from) / length);
    }
}

// ClipUpright takes the first corner for the box's minimum, so a mirrored or half-turned quad must
// fail here, although its edges are parallel to the axes.
bool IsUpright(const Quad& quad) {
    const auto& [lowLeft, lowRight, topRight, topLeft] = quad.Corners;
    return lowLeft.Place.X == topLeft.Place.X && lowLeft.Place.Y == lowRight.Place.Y &&
           lowLeft.Place.X <= topRight.Place.X && lowLeft.Place.Y <= topRight.Place.Y;
}

void ClipUpright(Quad& quad, const Rect& box, const Rect& inside) {
    auto& [lowLeft, lowRight, topRight, topLeft] = quad.Corners;
    // The box stays valid for the vertical cut, since the horizontal one changes no Y.
    Cut(lowLeft, lowRight, topLeft, topRight, box.Min.X, box.Max.X, inside.Min.X, inside.Max.X);
    Cut(lowLeft, topLeft, lowRight, topRight, box.Min.Y, box.Max.Y, inside.Min.Y, inside.Max.Y);
}

}  // namespace

Vertex Between(const Vertex& a, const Vertex& b, float t) {
    // Layer and shading are not interpolated but taken from a, so both ends should agree on them.
    Vertex v = a;
    v.Place = Lerp(a.Place, b.Place, t);
    v.U = Between(a.U, b.U, t);
    v.V = Between(a.V, b.V, t);
    v.First = Between(a.First, b.First, t);
    v.Second = Between(a.Second, b.Second, t);
    v.Tint.R = Between(a.Tint.R, b.Tint.R, t);
    v.Tint.G = Between(a.Tint.G, b.Tint.G, t);
    v.Tint.B = Between(a.Tint.B, b.Tint.B, t);
    v.Tint.A = Between(a.Tint.A, b.Tint.A, t);
    return v;
}

void CutQuad::AddTo(std::vector<Quad>& quads) const {
    // A fan around corner 0. Five corners give 0 1 2 3 and 0 3 4 4, whose second triangle is
    // empty; fewer than three give nothing.
    for (std::size_t i = 1; i + 1 < count; i += 2) {
        quads.push_back({corners[0], corners[i], corners[i + 1], corners[std::min(i + 2, count - 1)]});
    }
}

void Place(std::span<Quad> quads, const Affine& placement) {
    for (Quad& quad : quads) {
        for (Vertex& v : quad.Corners) v.Place = placement * v.Place;
    }
}

void Fade(std::span<Quad> quads, float alpha) {
    if (alpha == 1) return;
    // Neighbouring vertices mostly share their tint, so the last result is used again.
    std::uint32_t last = 0;
    Tint faded;
    for (Quad& quad : quads) {
        for (Vertex& v : quad.Corners) {
            const auto tint = std::bit_cast<std::uint32_t>(v.Tint);
            if (tint == 0) continue;  // it cannot fade further
            // The initial 0 never matches here, since such tints were skipped, so the first one to
            // arrive sets 'faded'.
            if (tint != last) {
                last = tint;
                faded = v.Tint.Faded(alpha);
            }
            v.Tint = faded;
        }
    }
}

void ClipFrom(std::vector<Quad>& quads, std::size_t first, const Rect& inside) {
    const auto gone = std::remove_if(quads.begin() + static_cast<std::ptrdiff_t>(first), quads.end(), [&](Quad& quad) {
        const Rect box = BoundsOf({&quad, 1});
        if (!box.Overlaps(inside)) return true;
        if (IsUpright(quad)) ClipUpright(quad, box, inside);
        return false;
    });
    quads.erase(gone, quads.end());
    // A turned quad may become several, so what lies behind the first one that crosses an edge is written anew.
    const auto isLeftToCut = [&](const Quad& quad) {
        if (IsUpright(quad)) return false;
        const Rect box = BoundsOf({&quad, 1});
        return !inside.Contains(box.Min) || !inside.Contains(box.Max);
    };
    const auto cut = std::find_if(quads.begin() + static_cast<std::ptrdiff_t>(first), quads.end(), isLeftToCut);
    const auto begin = static_cast<std::size_t>(cut - quads.begin()), end = quads.size();
    for (std::size_t i = begin; i < end; ++i) {
        // Quads that need no cut are rewritten unchanged, which preserves the drawing order.
        // Working on a copy lets AddTo reallocate the list.
        CutQuad left(quads[i]);
        if (isLeftToCut(quads[i])) {
            // Each depth is positive inside the rectangle; the part cut off is dropped.
            left.CutOff([&](Vec2 p) { return p.X - inside.Min.X; });
            left.CutOff([&](Vec2 p) { return inside.Max.X - p.X; });
            left.CutOff([&](Vec2 p) { return p.Y - inside.Min.Y; });
            left.CutOff([&](Vec2 p) { return inside.Max.Y - p.Y; });
        }
        left.AddTo(quads);
    }
    quads.erase(quads.begin() + static_cast<std::ptrdiff_t>(begin), quads.begin() + static_cast<std::ptrdiff_t>(end));
}

Rect BoundsOf(std::span<const Quad> quads) {
    if (quads.empty()) return {};
    // Starting from a real corner keeps the origin out of the bounds.
    Rect bounds{quads[0].Corners[0].Place, quads[0].Corners[0].Place};
    for (const Quad& quad : quads) {
        for (const Vertex& v : quad.Corners) bounds = bounds.Joined(v.Place);
    }
    return bounds;
}
