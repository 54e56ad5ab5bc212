#pragma once

#include "base/math/math.h"

class ScriptPlayer;
class Widget;

// Adds the script commands for touch input, and the prints of the frame and the open views.
void AddEngineCommands(ScriptPlayer& player);

// A tap, for commands. It begins in this frame and takes some more.
void TouchScreen(Vec2 screen);
void TouchWidget(const Widget& widget);  // in its middle
bool IsTouching();                       // until the game has reacted to the release
