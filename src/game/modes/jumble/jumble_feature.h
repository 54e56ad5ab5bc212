// The jumble: a board packed with things, on which the player finds those of a category against the clock.
#pragma once

#include "ecs/feature.h"

class JumbleFeature : public Feature {
public:
    JumbleFeature();
};
