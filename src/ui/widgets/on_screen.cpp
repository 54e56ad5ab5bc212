/*
 * Works out where a widget's corners land on the screen and judges from them how much of it can be
 * seen. ToScreenSpace gives the rectangle, CornersOnScreen counts its corners within the screen,
 * and the two visibility checks compare that count after asking whether the widget is seen at all.
 */
#include "ui/widgets/on_screen.h"

#include "base/core/the.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/view.h"
#include "engine/canvas/widget.h"
#include "engine/scene/camera.h"
#include "engine/scene/stage.h"

Rect ToScreenSpace(const Widget& widget, const Camera* camera) {
    if (!widget) return {};
    const Canvas& canvas = widget.Owner()->OwnCanvas();
    const bool isInWorld = camera && canvas.Settings().Mode == CanvasMode::World;
    const auto toScreen = [&](Vec2 corner) {
        // Scales about each centre in turn, from the widget outwards. At scale 0.5 about a centre
        // of 50, a corner at 100 moves to 75.
        for (Widget at = widget; at; at = at.Parent()) corner = at.Centre() + (corner - at.Centre()) * at.Scale();
        return isInWorld ? camera->ToScreen(canvas.Placement() * corner) : canvas.ToScreen(corner);
    };
    return {toScreen(widget.Bounds().Min), toScreen(widget.Bounds().Max)};
}

int CornersOnScreen(const Rect& rect, Vec2 screen) {
    // The last pixel lies before the edge.
    const auto isOn = [](float at, float size) { return at >= 0 && at < size; };
    // Each sum is 0 to 2 and their product is the number of corners, so it can be 0, 1, 2 or 4.
    const int columns = isOn(rect.Min.X, screen.X) + isOn(rect.Max.X, screen.X);
    const int rows = isOn(rect.Min.Y, screen.Y) + isOn(rect.Max.Y, screen.Y);
    return columns * rows;
}

int CountCornersVisibleFrom(const Widget& widget, const Camera* camera) {
    return CornersOnScreen(ToScreenSpace(widget, camera), The<Stage>().Screen());
}

bool IsFullyVisibleFrom(const Widget& widget, const Camera* camera) {
    return widget.IsSeen() && CountCornersVisibleFrom(widget, camera) == 4;
}

bool IsVisibleFrom(const Widget& widget, const Camera* camera) {
    return widget.IsSeen() && CountCornersVisibleFrom(widget, camera) > 0;
}
