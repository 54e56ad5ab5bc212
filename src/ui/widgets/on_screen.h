// Where a widget lies on the screen, and how much of it can be seen there.
#pragma once

#include "base/math/math.h"

class Camera;
class Widget;

// In pixels, from the lower left corner, with the scales of the widget and its ancestors. A widget on a canvas in the
// world needs the camera that shows it.
Rect ToScreenSpace(const Widget& widget, const Camera* camera = nullptr);
int CornersOnScreen(const Rect& rect, Vec2 screen);

int CountCornersVisibleFrom(const Widget& widget, const Camera* camera = nullptr);
// Both are false for a hidden widget. They ask for all four corners, and for at least one.
bool IsFullyVisibleFrom(const Widget& widget, const Camera* camera = nullptr);
bool IsVisibleFrom(const Widget& widget, const Camera* camera = nullptr);
