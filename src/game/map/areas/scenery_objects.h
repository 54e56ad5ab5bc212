// Creates the world objects of an area's scenery.
#pragma once

#include <vector>

#include "game/model/levels/area_scenery.h"

class Object;

// Places the thing as authored, in the same sorting layer as the hidden items.
Object& AddSceneryThing(Object& parent, const SceneryThing& thing);

// A landmark is one of the largest things of an area together with its moving parts. It identifies the area while it is
// locked.
using Landmark = std::vector<SceneryThing>;
std::vector<Landmark> LandmarksOf(const AreaScenery& scenery, int most);
