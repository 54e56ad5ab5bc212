// ETC2 RGB8, the texture compression that every OpenGL ES 3 device has: 8 bytes for each block of 4 x 4 pixels.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "image.h"

// Width and height must be multiples of 4. Alpha is dropped.
std::vector<std::uint8_t> EncodeEtc2(const Image& image);

Image DecodeEtc2(std::span<const std::uint8_t> blocks, int width, int height);
