// Emulates touches with the left mouse button. While Control is held, a second touch mirrors the first about the point
// where the key was pressed, which allows pinching.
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
