// Pixels in memory: rows from the top, four bytes each, the colours multiplied by alpha.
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

bool ReachesEdge(const Image& image);  // colour touches the border, so its neighbour would show when it is scaled

Image Halved(const Image& image);

// Leaves out the middle of what only stretches there: columns from left to right, rows from top to bottom.
Image WithoutMiddle(const Image& image, int left, int right, int top, int bottom);

// Copies a part of an image to a place; what lies outside it repeats its border.
void Copy(const Image& from, int left, int top, int width, int height, Image& to, int x, int y);
