// The first screen of a new player. The map lies behind it and is ready when it goes.
#pragma once

#include "ecs/contexts.h"

class Interface;

struct OpenTapToPlaySystem {
    void Initialise();
};

void AddTapToPlay(Interface& interface);
