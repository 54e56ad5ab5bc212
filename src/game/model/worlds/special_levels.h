// The maps of the special challenges: the thief, the balloons and the cleanup.
#pragma once

#include "game/model/modes/game_mode.h"

#include <vector>

struct MapData;

std::vector<const MapData*> SpecialLevels(GameMode mode);  // logs an error for any other mode
std::vector<const MapData*> AllSpecialLevels();            // challenge by challenge
std::vector<const MapData*> AllSpecialLevelsMixed();       // interleaved: the first of each, then the second
