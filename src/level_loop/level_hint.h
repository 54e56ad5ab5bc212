// Keeps the record LevelHint, across restarts of the app, until the player moves on to another level.
#pragma once

#include "ecs/feature.h"

class LevelHintFeature : public Feature {
public:
    LevelHintFeature();
};
