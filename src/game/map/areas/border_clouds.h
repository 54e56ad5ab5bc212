// Clouds along the edges of a map hide its border. The camera may move a little into them, so that items
// at the edge can be brought out from under the buttons.
#pragma once

#include "engine/scene/object.h"

// Creates the clouds around the current map, unless its mode hides them.
ObjectRef LayBorderClouds();
