// What stands on an area, made into things of the world.
#pragma once

#include <vector>

#include "game/model/levels/area_scenery.h"

class Object;

// As the area's drawing has it, in the layer of the hidden items.
Object& AddSceneryThing(Object& parent, const SceneryThing& thing);

// The largest things that stand there, whole: each with all that turns and flutters on it. One can tell the area by
// them from afar.
using Landmark = std::vector<SceneryThing>;
std::vector<Landmark> LandmarksOf(const AreaScenery& scenery, int most);
