// The rules of a board's view that need no view.
#pragma once

#include "base/math/math.h"

// Fits an ad's shape into a board. Very wide ones count as banners, and are kept low instead.
Vec2 AmbroAdsDynamicResize(Vec2 scale);

// Tells a click on the board from a long press or the start of a drag. Positions are in screen pixels.
class AmbroAdsPressRelease {
public:
    static constexpr float DistanceRadius = 40, ReleaseTimeout = 0.55f;

    void Press(Vec2 at, double now);
    void Move(Vec2 to);
    void Reset() { isClickInProgress = false; }
    bool Release(Vec2 at, double now);  // returns whether it was a click
    bool IsClickInProgress() const { return isClickInProgress; }

private:
    Vec2 clickPosition;
    double pressTime = 0;
    bool isClickInProgress = false;
};

bool IsAmbroBoardVisible();
