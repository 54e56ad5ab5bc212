// An RGBA image with premultiplied alpha, in rows from the top.
#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

struct Image {
    int Width = 0, Height = 0;
    std::vector<std::uint8_t> Pixels;

    Image() = default;
    Image(int width, int height) : Width(width), Height(height), Pixels(static_cast<std::size_t>(width) * height * 4) {}

    std::uint8_t* At(int x, int y) { return &Pixels[(static_cast<std::size_t>(y) * Width + x) * 4]; }
    const std::uint8_t* At(int x, int y) const { return const_cast<Image*>(this)->At(x, y); }
};

Image ReadPng(const std::filesystem::path& file);
void WritePng(const Image& image, const std::filesystem::path& file);

bool ReachesEdge(const Image& image);  // whether any border pixel is visible; such an image needs padding

Image Halved(const Image& image);

// Shrinks a nine-slice image by removing the columns from `left` to `right` and the rows from `top` to `bottom`.
Image WithoutMiddle(const Image& image, int left, int right, int top, int bottom);

// Copies a rectangle between images. Source coordinates outside the image are clamped to its border.
void Copy(const Image& from, int left, int top, int width, int height, Image& to, int x, int y);
