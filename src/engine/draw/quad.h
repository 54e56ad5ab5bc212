// The drawing primitive: a quad of four vertices, transformed on the CPU to world or canvas units. Text, pictures and
// plain boxes all use it, so they share a draw call.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "base/math/math.h"

// A colour with premultiplied alpha. With alpha 0 it blends additively.
struct Tint {
    std::uint8_t R = 255, G = 255, B = 255, A = 255;

    constexpr Tint() = default;
    constexpr Tint(const Color& c) : R(Byte(c.R * c.A)), G(Byte(c.G * c.A)), B(Byte(c.B * c.A)), A(Byte(c.A)) {}

    // Scales the opacity. All channels are scaled, since alpha is premultiplied.
    constexpr Tint Faded(float alpha) const {
        Tint t;
        t.R = Byte(static_cast<float>(R) / 255 * alpha);
        t.G = Byte(static_cast<float>(G) / 255 * alpha);
        t.B = Byte(static_cast<float>(B) / 255 * alpha);
        t.A = Byte(static_cast<float>(A) / 255 * alpha);
        return t;
    }
    static constexpr std::uint8_t Byte(float part) {
        return static_cast<std::uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f);
    }
    friend constexpr Tint operator*(Tint a, Tint b) {
        const auto part = [](int x, int y) { return static_cast<std::uint8_t>((x * y + 127) / 255); };
        Tint t;
        t.R = part(a.R, b.R);
        t.G = part(a.G, b.G);
        t.B = part(a.B, b.B);
        t.A = part(a.A, b.A);
        return t;
    }
    friend constexpr bool operator==(Tint, Tint) = default;
};

// Tells the canvas shader how to read a vertex's First and Second bytes. Sprites are always pictures, so SpriteList
// stores their texel density in this byte instead.
enum class Shading : std::uint8_t {
    Picture,     // First: how grey, Second: how white
    Letter,      // First: where the letter's edge lies in its distance field, Second: how soft it is
    Corner,      // First and Second run from 0 on the straight sides to 255 at the corner's radius
    GreyCorner,  // the same, wholly grey
};

struct Vertex {
    Vec2 Place;
    std::uint16_t U = 0, V = 0;  // place on the page, from its upper left corner, in steps of 1/32 pixel
    std::uint8_t Layer = 0, First = 0, Second = 0;
    ::Shading Shading = Shading::Picture;
    ::Tint Tint;
};
static_assert(sizeof(Vertex) == 20);

constexpr int UvSteps = 32;

// The corners run counter-clockwise from the lower left one of the unrotated picture.
struct Quad {
    Vertex Corners[4];
};
static_assert(sizeof(Quad) == 80);

// What straight cuts leave of a quad, which may also be twisted, as in a sharp turn of a trail. It lives on the stack,
// because lists and shines cut their quads in every frame.
class CutQuad {
public:
    explicit CutQuad(const Quad& quad) : count(4) { std::ranges::copy(quad.Corners, corners.begin()); }

    // Cuts along the line where `depth`, which is linear in the place, is 0. Keeps the side where it is positive and
    // returns the other.
    template <class F>
    CutQuad CutOff(F depth);

    void AddTo(std::vector<Quad>& quads) const;

private:
    CutQuad() = default;
    void Add(const Vertex& corner) { corners.at(count++) = corner; }

    std::array<Vertex, 12> corners;  // a rectangle leaves at most 11 of a twisted quad
    std::size_t count = 0;
};

// Place transforms the quads' positions; Fade scales their opacity.
void Place(std::span<Quad> quads, const Affine& placement);
void Fade(std::span<Quad> quads, float alpha);

// Clips the quads from index `first` on to the rectangle, interpolating their attributes, and removes those that are
// entirely outside. A turned quad may become several.
void ClipFrom(std::vector<Quad>& quads, std::size_t first, const Rect& inside);

Rect BoundsOf(std::span<const Quad> quads);

// Interpolates all attributes of two vertices.
Vertex Between(const Vertex& a, const Vertex& b, float t);

template <class F>
CutQuad CutQuad::CutOff(F depth) {
    CutQuad off, kept;
    for (std::size_t i = 0; i < count; ++i) {
        const Vertex &a = corners[i], &b = corners[(i + 1) % count];
        const float from = depth(a.Place), to = depth(b.Place);
        if (from <= 0) off.Add(a);
        if (from >= 0) kept.Add(a);
        if (from * to < 0) {
            const Vertex border = Between(a, b, from / (from - to));
            off.Add(border);
            kept.Add(border);
        }
    }
    *this = kept;
    return off;
}
