// A map as exported by the art tools. Positions are map units from the upper left corner with y down; angles are
// clockwise.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/motion.h"

struct MapDrawing {
    struct Area {
        std::string Id, Name, Ground;
        int Column = 0, Row = 0;
    };
    struct Thing {
        std::string Area, Sprite;
        float X = 0, Y = 0, Scale = 1, Turn = 0, Depth = 0;  // the position is that of its foot
        bool Flip = false;
        std::optional<Motion> Motion;
    };
    struct Item : Thing {
        std::string Kind, Name;
        float TouchX = 0, TouchY = 0, Touch = 0;  // the centre and radius of the touch circle
    };

    float Width = 0, Height = 0, AreaWidth = 0, AreaHeight = 0;
    std::vector<Area> Areas;
    std::vector<Thing> Things;
    std::vector<Item> Items;
};

// Throws an error with file and line if the file cannot be read.
MapDrawing ReadMapDrawing(const std::filesystem::path& file);
