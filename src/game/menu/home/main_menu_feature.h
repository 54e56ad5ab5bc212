// Opens the home screen when somebody asks for it, and closes it when a map is there.
#pragma once

#include "ecs/feature.h"

class MainMenuFeature : public Feature {
public:
    MainMenuFeature();
};
