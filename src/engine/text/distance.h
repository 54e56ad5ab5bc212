// How far each pixel is from a drawn shape's border.
#pragma once

#include <cstdint>
#include <vector>

// From a shape's coverage (0 to 255) to a field of half its size: 128 on the border, more inside, and so that 'spread'
// pixels of the field reach from it to 0 and 255. Exact, unlike what font libraries make of overlapping outlines.
void DistanceField(const std::vector<std::uint8_t>& coverage, int width, int height, float spread,
                   std::vector<std::uint8_t>& field);
