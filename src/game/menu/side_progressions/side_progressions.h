// The night and the black-and-white worlds. Each is a section of the Home page, with a popup that invites the player
// there once it has opened and reminds them until they start one of its maps.
#pragma once

#include "ecs/feature.h"

class Registry;

class NightModeFeature : public Feature {
public:
    NightModeFeature();
};

class BlackAndWhiteFeature : public Feature {
public:
    BlackAndWhiteFeature();
};

void RegisterSideProgressions(Registry& registry);
