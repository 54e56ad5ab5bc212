// Effects built only from quads, so they need no extra draw call. They work on pictures, text and whole widgets. Each
// applies to the quads from index 'first' on, which must be axis-aligned or rotated as a whole.
#pragma once

#include <span>
#include <vector>

#include "base/math/math.h"
#include "engine/draw/quad.h"

struct Gradient;
struct Picture;

// An outline consists of this many shifted silhouettes of each quad.
constexpr std::size_t OutlineCopies = 12;

// Turns the silhouettes at the start of `outline`, which has room for all their copies, into the outline.
void SpreadOutline(std::span<Quad> outline, float width);

// Adds an outline that follows the shape of the quads, behind all of them.
void AddOutline(std::vector<Quad>& quads, std::size_t first, float width, Tint tint);

// Tints the quads with a gradient across the box. At 0 degrees it runs from left to right, at 90 upwards.
void Colour(std::vector<Quad>& quads, std::size_t first, const Gradient& gradient, const Rect& over, float degrees);

// Adds a slanted highlight. 'at' sweeps it across the box from 0 to 1; at both ends it is outside the box.
void Shine(std::vector<Quad>& quads, std::size_t first, const Rect& over, float at, float strength = 0.6f);

// Adds an overlay with a soft, rounded hole, to highlight what is inside the hole.
void AddVeil(std::vector<Quad>& quads, const Picture& white, const Rect& hole, float radius, float softness, Tint tint);
