// SkelvarFest's systems, and all that the program must know of it.
#pragma once

#include <string>

#include "ecs/feature.h"

class Problems;
class Registry;

class SkelvarFestFeature : public Feature {
public:
    SkelvarFestFeature();
};

void RegisterSkelvarFest(Registry& registry);
void CheckSkelvarFestConfig(const std::string& file, Problems& problems);
