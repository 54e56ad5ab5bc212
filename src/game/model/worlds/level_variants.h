// The alternative level designs of a map: which one is played, and what it holds.
#pragma once

#include <string_view>

struct AreaContentData;
struct GameModeData;
struct LevelContentData;
struct MapData;

int VariantsCount(const MapData& map);
int MainVariationIndex(const MapData& map);     // as the master configuration says
int CurrentVariationIndex(const MapData& map);  // the one the player began with, else the main one
int RandomVariationIndex(const MapData& map);   // -1, and an error line, where there is none

// Empty where there is no such design. With an item, the design in which only that one is hidden.
const LevelContentData& LevelContentOf(const MapData& map, int variant, std::string_view exclusiveItemId = {});
int TotalItemsCount(const MapData& map, int variant = 0);

// What lies in an area under the rules of the map's mode. Null, and an error line, where the design has no such area.
const AreaContentData* AreaContentFor(const MapData& map, std::string_view areaId, int variant);
