#pragma once

#include "engine/draw/renderer.h"

class Interface;
class Stage;

// All that the cameras saw when the stage was last culled, and the interface as it was last laid out. The picture may
// be larger or smaller than the screen that the game knows.
void DrawFrame(Renderer& renderer, const Stage& stage, const Interface& interface);
