// Looks that are made of quads alone, so they cost no call of their own: for pictures, text and whole widgets alike.
// 'first' is where the quads begin that get the look; they must be upright or turned as a whole.
#pragma once

#include <vector>

#include "base/math/math.h"
#include "engine/draw/quad.h"

struct Gradient;
struct Picture;

// A border round what is painted, of the same shape. It lies behind all of it.
void AddOutline(std::vector<Quad>& quads, std::size_t first, float width, Tint tint);

// Colours what is there: the gradient runs over the box in this direction, 0 from left to right, 90 upwards.
void Colour(std::vector<Quad>& quads, std::size_t first, const Gradient& gradient, const Rect& over, float degrees);

// A slanted band of light; 'at' moves it over the box from 0, not yet there, to 1, gone again.
void Shine(std::vector<Quad>& quads, std::size_t first, const Rect& over, float at, float strength = 0.6f);

// Covers everything but a hole with round corners and a soft edge, for what must be looked at.
void AddVeil(std::vector<Quad>& quads, const Picture& white, const Rect& hole, float radius, float softness, Tint tint);
