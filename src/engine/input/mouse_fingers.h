// On the desktop the left mouse button is a finger. With Control held a second one mirrors it about the point where the
// key went down, so one hand can pinch.
#pragma once

#include "engine/input/input.h"

class MouseFingers {
public:
    explicit MouseFingers(Input& input) : input(input) {}

    void Move(Vec2 to);
    void Button(bool down);
    void Control(bool down);

private:
    Vec2 Mirrored() const { return 2 * centre - at; }

    Input& input;
    Vec2 at, centre;
    bool isDown = false, isControl = false;
};
