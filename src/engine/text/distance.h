// Signed distance fields for glyphs.
#pragma once

#include <cstdint>
#include <vector>

// Converts a coverage bitmap (0 to 255) to a distance field of half its size. The value is 128 on the outline and
// reaches 255 inside and 0 outside at `spread` field pixels. Unlike the font libraries' fields, it is correct for
// overlapping outlines.
void DistanceField(const std::vector<std::uint8_t>& coverage, int width, int height, float spread,
                   std::vector<std::uint8_t>& field);
