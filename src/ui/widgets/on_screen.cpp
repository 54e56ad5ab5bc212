#include "ui/widgets/on_screen.h"

#include "base/core/the.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/view.h"
#include "engine/canvas/widget.h"
#include "engine/scene/stage.h"

static int SeenCorners(const Widget& widget) {
    return widget.IsSeen() ? CornersOnScreen(ScreenRect(widget), The<Stage>().Screen()) : 0;
}

Rect ScreenRect(const Widget& widget) {
    const Canvas& canvas = widget.Owner()->On();
    const Rect bounds = widget.Bounds();
    return {canvas.ToScreen(bounds.Min), canvas.ToScreen(bounds.Max)};
}

int CornersOnScreen(const Rect& rect, Vec2 screen) {
    // The last pixel lies before the edge.
    const auto isOn = [](float at, float size) { return at >= 0 && at < size; };
    const int columns = isOn(rect.Min.X, screen.X) + isOn(rect.Max.X, screen.X);
    const int rows = isOn(rect.Min.Y, screen.Y) + isOn(rect.Max.Y, screen.Y);
    return columns * rows;
}

bool IsOnScreen(const Widget& widget) { return SeenCorners(widget) == 4; }
bool IsPartlyOnScreen(const Widget& widget) { return SeenCorners(widget) > 0; }
