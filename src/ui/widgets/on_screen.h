// Where a widget lies on the screen, and how much of it can be seen there.
#pragma once

#include "base/math/math.h"

class Widget;

Rect ScreenRect(const Widget& widget);  // in pixels, from the lower left corner
int CornersOnScreen(const Rect& rect, Vec2 screen);

// Both are false for a hidden widget. "Partly" means that at least one corner is on the screen.
bool IsOnScreen(const Widget& widget);
bool IsPartlyOnScreen(const Widget& widget);
