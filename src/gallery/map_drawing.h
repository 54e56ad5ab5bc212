// A map as the drawing tools made it. Places are map units from the upper left corner, y points down; angles are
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
        float X = 0, Y = 0, Scale = 1, Turn = 0, Depth = 0;  // of its foot
        bool Flip = false;
        std::optional<Motion> Motion;
    };
    struct Item : Thing {
        std::string Kind, Name;
        float TouchX = 0, TouchY = 0, Touch = 0;  // a circle
    };

    float Width = 0, Height = 0, AreaWidth = 0, AreaHeight = 0;
    std::vector<Area> Areas;
    std::vector<Thing> Things;
    std::vector<Item> Items;
};

// Fails with file and line when it cannot be read.
MapDrawing ReadMapDrawing(const std::filesystem::path& file);
