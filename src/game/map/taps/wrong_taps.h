// Reports a tap that found nothing as a WrongTap. A tap is not wrong if ValidTap was set before it is judged: it began
// on the interface, something opened above it, it dragged the map, or it found something. The second tap of a double
// click on what was found, or on something of the interface that has just closed, is excused, too.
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
    bool IsSecondOfTwo(Vec3 down);
    Task<> JudgeSoon(Scope& until);
    void Judge();

    Scope life{"wrong taps"};
    std::optional<Vec3> waiting;  // a finished tap that is not judged yet
    bool excusesNext = false;     // if the tap in progress is valid, a second one at its place is, too
    Vec3 lastDown;
    double lastDownTime = -1;
};
