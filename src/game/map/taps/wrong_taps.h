// A tap that found nothing is reported as a WrongTap. It counts as wrong when nobody has set ValidTap
// by the time it is judged: it began on the interface, the finger moved the map, or something was found.
#pragma once

#include <optional>

#include "base/math/math.h"
#include "base/tasks/scope.h"
#include "base/tasks/task.h"
#include "ecs/reactive.h"

class WrongTapSystem : public Reactive {
public:
    WrongTapSystem();

private:
    void Take(GameEntity touch);
    Task<> JudgeSoon(Scope& until);
    void Judge();

    Scope life{"wrong taps"};
    std::optional<Vec3> waiting;  // a tap that has ended and may still turn out to be right
};
