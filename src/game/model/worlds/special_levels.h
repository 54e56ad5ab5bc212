// The maps of the special challenges: the thief, the balloons and the cleanup.
#pragma once

#include "game/model/modes/game_mode.h"

#include <vector>

struct MapData;

std::vector<const MapData*> SpecialLevels(GameMode mode);  // none, and an error line, where it is no such challenge
std::vector<const MapData*> AllSpecialLevels();            // one challenge behind the other
std::vector<const MapData*> AllSpecialLevelsMixed();       // the first of each, the second of each ...
