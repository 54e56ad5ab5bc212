// Turns what was tapped into what is found, by the rules of the mode. Boosters and tutorials tap by setting the flag.
#pragma once

#include <span>

#include "ecs/reactive.h"

class CollectSystem : public Reactive {
public:
    CollectSystem();
};
