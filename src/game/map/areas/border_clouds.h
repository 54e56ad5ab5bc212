// Clouds along the upper and lower edge of a map, so that it seems to go on. The camera may look into them a little:
// what lies at the edge comes out from under the buttons.
#pragma once

#include "engine/scene/object.h"

// Round the areas of the map in play; nothing where its mode hides them.
ObjectRef LayBorderClouds();
