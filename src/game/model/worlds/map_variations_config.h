// Which variation of each map is its main one. A section of content/config/Trovara.json.
#pragma once

#include <string>

struct MapVariationsConfig {
    std::string MapMainVariationIndices;  // "park:1, harbour:2"
};

template <class F>
void Fields(F& f, MapVariationsConfig& c) {
    f("MapMainVariationIndices", c.MapMainVariationIndices).Under("Map Variations").Remote();
}
