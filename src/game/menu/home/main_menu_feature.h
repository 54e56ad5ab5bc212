// Opens the home screen on request, and closes it once a map is loaded.
#pragma once

#include "ecs/feature.h"

class MainMenuFeature : public Feature {
public:
    MainMenuFeature();
};
