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

// images[i] belongs to pictures[i], which has its name, scale and metrics set. Pack fills in the position, width and
// height. The output is deterministic.
Atlas Pack(std::vector<AtlasPicture> pictures, std::vector<Image> images, bool isLoose = false);

// Decodes a page at one mipmap level, from 0 to PageLevels - 1.
Image PageOf(const Atlas& atlas, std::size_t page, int level);
