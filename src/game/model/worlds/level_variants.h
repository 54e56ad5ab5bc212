// The alternative level designs of a map: which one is played, and what it holds.
#pragma once

#include <string_view>
#include <vector>

struct AreaContentData;
struct GameModeData;
struct LevelContentData;
struct MapData;

const MapData& HolderOf(const MapData& map);  // the map whose designs this one plays

int VariantsCount(const MapData& map);
int MainVariationIndex(const MapData& map);     // as the master configuration says
int CurrentVariationIndex(const MapData& map);  // the one the player started, or else the main one
int RandomVariationIndex(const MapData& map);   // logs an error and returns -1 if there is none

// Returns an empty design for an unknown variant. With `exclusiveItemId`, returns the design that hides only that item.
const LevelContentData& LevelContentOf(const MapData& map, int variant, std::string_view exclusiveItemId = {});
int TotalItemsCount(const MapData& map, int variant = 0);
std::vector<int> ItemsInPlayableAreas(const MapData& map, int variant);  // in the order of the map's areas

// An area's content under the rules of the map's mode. Logs an error and returns null if the design lacks the area.
const AreaContentData* AreaContentFor(const MapData& map, std::string_view areaId, int variant);
