// Opens the first screen of a new player. The first map loads behind it.
#pragma once

#include "ecs/contexts.h"

class Registry;

struct OpenTapToPlaySystem {
    void Initialise();
};

void AddInitialMainMenu(Registry& registry);
