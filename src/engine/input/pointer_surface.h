// A layer above the world that gets touches first: the user interface. Positions are pixels from the lower left corner.
#pragma once

#include "base/math/math.h"

class PointerSurface {
public:
    virtual ~PointerSurface() = default;
    virtual bool Press(int finger, Vec2 at) = 0;  // returning true captures the finger until its release
    virtual void Move(int finger, Vec2 at) = 0;
    virtual void Release(int finger, Vec2 at) = 0;
    virtual void Cancel(int finger) = 0;
    virtual bool Wheel(Vec2 at, Vec2 notches) = 0;  // returns true if something there scrolls
    virtual bool Covers(Vec2 at) const = 0;
};
