// Packs pictures into the atlas that the game loads (engine/draw/atlas_format.h).
#pragma once

#include "engine/draw/atlas_format.h"
#include "image.h"

#include <string>
#include <vector>

struct Atlas {
    AtlasIndex Index;
    std::string Pages;  // what goes into the .pages file
};

// images[i] belongs to pictures[i], whose name, scale and measures are known; its place, width and height come out of
// this. The same pictures always make the same bytes.
Atlas Pack(std::vector<AtlasPicture> pictures, std::vector<Image> images);

// A page at one of its sizes, 0 to PageLevels - 1.
Image PageOf(const Atlas& atlas, std::size_t page, int level);
