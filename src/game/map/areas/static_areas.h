// Black-and-white maps are still pictures, where the configuration wants it.
#pragma once

#include "ecs/reactive.h"

class MapAreaView;

class DeactivateAnimationsInAreasSystem : public Reactive {
public:
    DeactivateAnimationsInAreasSystem();
};

void SetAllAnimationsInArea(const MapAreaView& area, bool active);
