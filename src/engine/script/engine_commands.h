#pragma once

#include "base/math/math.h"

class ScriptPlayer;
class Widget;

// Adds the script commands for touch input, and the prints of the frame and the open views.
void AddEngineCommands(ScriptPlayer& player);

// A short touch, for commands. It begins in this frame and ends in the next; the game has reacted in the frame after
// that.
void TouchScreen(Vec2 screen);
void TouchWidget(const Widget& widget);  // in its middle
