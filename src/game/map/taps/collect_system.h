// Collects tapped items according to the mode's rules. Boosters and tutorials simulate a tap by setting
// CollectableClicked.
#pragma once

#include <span>

#include "ecs/reactive.h"

class CollectSystem : public Reactive {
public:
    CollectSystem();
};
