// Pictures that are not part of the game's atlases, such as downloaded ones. PackPngFiles does the slow work and may
// run on any thread; FilePictures keeps its result in texture memory for as long as it lives.
#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "engine/draw/atlas_format.h"
#include "engine/draw/picture.h"

struct PackedPictures {
    std::vector<std::vector<std::uint8_t>> Pages;  // each with all its levels, as atlas_format.h describes them
    std::vector<AtlasPicture> Pictures;            // one per file; without pieces if the file could not be used
};

// Whether the file begins like a PNG picture of at most 4096 pixels a side.
bool IsUsablePng(const std::filesystem::path& file);

// A picture that is unusable, or for which 16 pages have no room, is left empty.
PackedPictures PackPngFiles(const std::vector<std::filesystem::path>& files);

class FilePictures {
public:
    FilePictures(Pages& pages, const PackedPictures& packed);
    ~FilePictures();
    FilePictures(const FilePictures&) = delete;
    FilePictures& operator=(const FilePictures&) = delete;

    // In the order of the files, with one unit per pixel. An empty picture has no size and adds no quads.
    const Picture& operator[](std::size_t index) const { return pictures.at(index); }

private:
    Pages& pages;
    int firstLayer = 0, layers = 0;
    std::vector<Picture> pictures;
};
