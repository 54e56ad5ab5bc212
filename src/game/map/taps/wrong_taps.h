// Reports a tap that found nothing as a WrongTap. A tap is not wrong if it began on the interface, something opened
// above it, it dragged the map, or it hit a thing (ValidTap). The second tap of a double click on such a thing, or on
// something of the interface that has just closed, is excused, too.
#pragma once

#include "base/math/math.h"
#include "ecs/reactive.h"

class WrongTapSystem : public Reactive {
public:
    WrongTapSystem();

private:
    enum class Verdict { Wrong, Valid, Excused };  // only a valid tap excuses a second one in its place
    struct Press {
        Vec2 At;
        double Time = -1;
    };

    bool Matters(GameEntity touch) const;
    void Take(GameEntity touch);
    static bool IsDoubleClick(const Press& first, const Press& second);

    Verdict verdict = Verdict::Wrong;  // on the tap in progress, then on the last one
    Press last;
};
