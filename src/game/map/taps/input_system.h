// Turns the primary finger's input into records: down, move, up, click and swipe. Other fingers are ignored, except
// that lifting any finger ends the gesture.
#pragma once

#include "base/math/math.h"
#include "ecs/contexts.h"

class Clock;
class Input;

class InputSystem {
public:
    void Initialise(Input& input);
    void Execute(GameContext& game, const Input& input, const Clock& clock);

private:
    void Begin(GameContext& game, Vec3 at, double now);
    void Move(GameContext& game, Vec3 at);
    void End(GameContext& game, Vec3 at, double now);

    Vec3 start, last;
    double startTime = 0;
};
