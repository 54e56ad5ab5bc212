/*
 * Reads and writes PNG files through libpng's simplified interface and does the pixel work that
 * packing needs. ReadPng multiplies the colours by alpha and WritePng divides them again, so what
 * happens in between, such as the plain averages in Halved, works on premultiplied pixels. A
 * failure in libpng goes to Fail together with its message.
 */
#include "image.h"

#include "base/core/error.h"

#include <png.h>

#include <algorithm>
#include <cstring>

Image ReadPng(const std::filesystem::path& file) {
    png_image png{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_file(&png, file.c_str())) Fail("{}: {}", file.string(), png.message);
    png.format = PNG_FORMAT_RGBA;
    Image image(static_cast<int>(png.width), static_cast<int>(png.height));
    if (!png_image_finish_read(&png, nullptr, image.Pixels.data(), 0, nullptr))
        Fail("{}: {}", file.string(), png.message);

    for (std::size_t i = 0; i < image.Pixels.size(); i += 4) {
        const int alpha = image.Pixels[i + 3];
        for (std::size_t c = i; c < i + 3; c++)
            image.Pixels[c] = static_cast<std::uint8_t>((image.Pixels[c] * alpha + 127) / 255);
    }
    return image;
}

void WritePng(const Image& image, const std::filesystem::path& file) {
    std::vector<std::uint8_t> pixels = image.Pixels;
    // Pixels with alpha 0 are left alone, which avoids a division by zero. Rounding loses a
    // little: 200 at alpha 128 is read as 100 and written as 199. The limit of 255 is for colours
    // larger than their alpha.
    for (std::size_t i = 0; i < pixels.size(); i += 4)
        if (const int alpha = pixels[i + 3])
            for (std::size_t c = i; c < i + 3; c++)
                pixels[c] = static_cast<std::uint8_t>(std::min(255, (pixels[c] * 255 + alpha / 2) / alpha));

    png_image png{.version = PNG_IMAGE_VERSION};
    png.width = static_cast<png_uint_32>(image.Width);
    png.height = static_cast<png_uint_32>(image.Height);
    png.format = PNG_FORMAT_RGBA;
    if (!png_image_write_to_file(&png, file.c_str(), 0, pixels.data(), 0, nullptr))
        Fail("{}: {}", file.string(), png.message);
}

bool ReachesEdge(const Image& image) {
    // An alpha of 1 to 3 counts as invisible, so a very faint border does not make the result
    // true.
    const auto isSeen = [&](int x, int y) { return image.At(x, y)[3] > 3; };
    for (int x = 0; x < image.Width; x++)
        if (isSeen(x, 0) || isSeen(x, image.Height - 1)) return true;
    for (int y = 0; y < image.Height; y++)
        if (isSeen(0, y) || isSeen(image.Width - 1, y)) return true;
    return false;
}

Image Halved(const Image& image) {
    // An odd last column or row is dropped.
    Image half(image.Width / 2, image.Height / 2);
    for (int y = 0; y < half.Height; y++) {
        const std::uint8_t *upper = image.At(0, 2 * y), *lower = image.At(0, 2 * y + 1);
        std::uint8_t* out = half.At(0, y);
        for (int x = 0; x < half.Width; x++, upper += 8, lower += 8, out += 4)
            for (int c = 0; c < 4; c++)
                out[c] = static_cast<std::uint8_t>((upper[c] + upper[c + 4] + lower[c] + lower[c + 4] + 2) / 4);
    }
    return half;
}

Image WithoutMiddle(const Image& image, int left, int right, int top, int bottom) {
    Image rest(image.Width - (right - left), image.Height - (bottom - top));
    for (int y = 0; y < rest.Height; y++) {
        // right and bottom are the first column and row kept after the gap.
        const std::uint8_t* row = image.At(0, y < top ? y : y + bottom - top);
        std::memcpy(rest.At(0, y), row, static_cast<std::size_t>(left) * 4);
        std::memcpy(rest.At(left, y), row + static_cast<std::size_t>(right) * 4,
                    static_cast<std::size_t>(image.Width - right) * 4);
    }
    return rest;
}

// Clamping works on the source alone: with left = -4, the first four columns repeat column 0. The
// target rectangle must lie inside `to`.
void Copy(const Image& from, int left, int top, int width, int height, Image& to, int x, int y) {
    for (int row = 0; row < height; row++)
        for (int column = 0; column < width; column++)
            std::memcpy(
                to.At(x + column, y + row),
                from.At(std::clamp(left + column, 0, from.Width - 1), std::clamp(top + row, 0, from.Height - 1)), 4);
}
