// The darts find the items nearest to the middle of the screen, one after the other, while the player watches.
#pragma once

#include "base/tasks/scope.h"
#include "ecs/feature.h"

class DartsFeature : public Feature {
public:
    DartsFeature();

private:
    Scope flying{"throw of darts"};
};
