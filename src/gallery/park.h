// Shows the City Park map for panning, zooming and tapping.
#pragma once

#include <functional>
#include <string>

#include "gallery/map_drawing.h"

class Object;

class Park {
public:
    explicit Park(const std::filesystem::path& worlds);

    std::function<void(const std::string& name)> OnFound;  // an item was tapped

private:
    void AddAreas();
    void AddThing(const MapDrawing::Thing& thing, Object& parent);
    void AddItem(const MapDrawing::Item& item, Object& parent);
    Vec2 InWorld(float x, float y) const { return {x / 100, (map.Height - y) / 100}; }

    MapDrawing map;
};
