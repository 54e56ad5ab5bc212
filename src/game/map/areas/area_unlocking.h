// Opens an area as soon as enough of the map has been found.
#pragma once

#include "ecs/reactive.h"

class AreaUnlockCollectedItemsSystem : public Reactive {
public:
    AreaUnlockCollectedItemsSystem();
};
