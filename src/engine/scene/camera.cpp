/*
 * Keeps a camera joined to the stage while it is on and converts points between screen, viewport
 * and world. The visible rectangle is worked out afresh for each conversion.
 */
#include "engine/scene/camera.h"

#include "base/core/the.h"

void Camera::SetDepth(int value) {
    if (!IsOn()) {
        depth = value;
        return;
    }
    // Leaves under the old depth and joins under the new one, so the depth does not change while
    // the stage holds the camera.
    The<Stage>().Leave(*this);
    depth = value;
    The<Stage>().Join(*this);
}

void Camera::OnEnabled() { The<Stage>().Join(*this); }

void Camera::OnDisabled() { The<Stage>().Leave(*this); }

float Camera::Aspect() const {
    const Vec2 screen = The<Stage>().Screen();
    return screen.X / screen.Y;
}

Rect Camera::Seen() const {
    // On a screen of 1080 by 1920 a HalfHeight of 9.6 shows 10.8 by 19.2 units.
    return Rect::Around(Owner().WorldPosition().XY(), {2 * HalfHeight * Aspect(), 2 * HalfHeight});
}

Vec2 Camera::ViewportToWorld(Vec2 viewport) const {
    const Rect seen = Seen();
    return seen.Min + viewport * seen.Size();
}

Vec2 Camera::WorldToViewport(Vec2 world) const {
    const Rect seen = Seen();
    const Vec2 from = world - seen.Min;
    return {from.X / seen.Width(), from.Y / seen.Height()};
}

Vec2 Camera::ToWorld(Vec2 screen) const {
    const Vec2 size = The<Stage>().Screen();
    return ViewportToWorld({screen.X / size.X, screen.Y / size.Y});
}

Vec2 Camera::ToScreen(Vec2 world) const { return WorldToViewport(world) * The<Stage>().Screen(); }
