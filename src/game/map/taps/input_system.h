// Tells the game what the finger that plays does: down, moved, up, and whether that was a click or a swipe. Others that
// come meanwhile do not count, except that the end of any one ends the gesture.
#pragma once

#include "base/math/math.h"
#include "ecs/contexts.h"

class Clock;
class Input;

class InputSystem {
public:
    void Execute(GameContext& game, const Input& input, const Clock& clock);

private:
    void Begin(GameContext& game, Vec3 at, double now);
    void Move(GameContext& game, Vec3 at);
    void End(GameContext& game, Vec3 at, double now);

    Vec3 start, last;
    double startTime = 0;
};
