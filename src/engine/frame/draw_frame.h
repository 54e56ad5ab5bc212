#pragma once

#include "engine/draw/renderer.h"

class Stage;

// All that the cameras saw when the stage was last culled, and the interface. The picture may be larger or smaller than
// the screen that the game knows.
void DrawFrame(Renderer& renderer, const Stage& stage);
