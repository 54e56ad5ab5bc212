// Help for a player who has found nothing for a while: a bubble that leads to a magnifying glass for a video.
#pragma once

#include "ecs/feature.h"

class Registry;

class UserStuckFeature : public Feature {
public:
    UserStuckFeature();
};

void RegisterUserStuck(Registry& registry);
