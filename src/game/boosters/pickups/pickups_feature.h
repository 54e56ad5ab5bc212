// Pickups appear on a map one at a time. One timer goes round the kinds of the spawn order; when it has run out, a
// pickup takes a free spot, and the next timer starts once that is collected or dismissed.
#pragma once

#include "ecs/feature.h"

class ConsumablesCollectableFeature : public Feature {
public:
    ConsumablesCollectableFeature();
};
