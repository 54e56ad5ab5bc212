/*
 * Passes mouse movement on as a hover and, while the button is down, as finger 0, with finger 1
 * added by Control.
 */
#include "engine/input/mouse_fingers.h"

void MouseFingers::Move(Vec2 to) {
    at = to;
    input.Hover(at);
    if (!isDown) return;
    input.Move(0, at);
    if (isControl) input.Move(1, Mirrored());
}

void MouseFingers::Button(bool down) {
    if (down == isDown) return;
    isDown = down;
    if (down) {
        input.Press(0, at);
        if (isControl) input.Press(1, Mirrored());
    } else {
        input.Release(0, at);
        if (isControl) input.Release(1, Mirrored());
    }
}

void MouseFingers::Control(bool down) {
    if (down == isControl) return;  // a held key repeats
    isControl = down;
    if (down) centre = at;
    if (!isDown) return;
    if (down) {
        // The centre has just been set to `at`, so the mirrored point is the same.
        input.Press(1, at);
    } else {
        input.Release(1, Mirrored());
    }
}
