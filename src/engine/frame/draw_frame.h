#pragma once

#include "engine/draw/renderer.h"

class Interface;
class Stage;

// Draws the stage as last culled and the interface as last laid out. The render target's size may differ from the
// game's screen size.
void DrawFrame(Renderer& renderer, const Stage& stage, const Interface& interface);
