// Hides the items of the map in play, as its level design, its mode and its seed say. The same seed hides them in the
// same places for ever.
#pragma once

#include "ecs/entity.h"

struct MapData;

// What the design in play hides in an area; nothing where it is only looked at.
void ChooseDesign(GameEntity area);

// Also what was found earlier, as found. Whatever lay there before goes.
void PopulateMap(const MapData& map);

// Exchanges the places of items that may move.
void ShuffleMap(const MapData& map);

// Gives the places of the design other items, in runs of one kind, where the mode wants it. Before the map is
// populated.
void RandomizeGroups(const MapData& map);
