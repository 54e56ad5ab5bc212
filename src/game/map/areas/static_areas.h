// Stops all animation on black-and-white maps, if the configuration asks for it.
#pragma once

#include "ecs/reactive.h"

class MapAreaView;

class DeactivateAnimationsInAreasSystem : public Reactive {
public:
    DeactivateAnimationsInAreasSystem();
};

void SetAllAnimationsInArea(MapAreaView& area, bool active);
