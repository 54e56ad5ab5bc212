// The first screen of a new player. The map lies behind it and is ready when it goes.
#pragma once

#include "ecs/contexts.h"

class Registry;

struct OpenTapToPlaySystem {
    void Initialise();
};

void AddTapToPlay(Registry& registry);
