// The finger with which script commands tap. It taps as people do: it stays down for some frames and slips a little
// meanwhile. The same seed gives the same taps.
#pragma once

#include <optional>

#include "base/math/random.h"
#include "base/tasks/scope.h"
#include "base/tasks/task.h"

class ScriptFinger {
public:
    explicit ScriptFinger(int seed) : random(seed) {}

    void Tap(Vec2 screen);
    bool IsTapping() const { return isTapping; }  // until the game has reacted to the release

    std::optional<float> Slip;  // in pixels; without it each tap slips by some that a click allows

private:
    Task<> SlipAndRelease(Scope&, Vec2 from);

    RandomService random;  // its own, so that the game's draws stay as they are
    bool isTapping = false;
    Scope tap{"tap of a script"};
};
