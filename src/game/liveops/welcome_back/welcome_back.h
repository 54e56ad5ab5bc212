// A chest for a player who returns after some days away.
#pragma once

#include <string>

#include "ecs/feature.h"

class Problems;
class Registry;

class WelcomeBackFeature : public Feature {
public:
    WelcomeBackFeature();
};

// The game has no spin wheel. The feature only keeps its place and its empty configuration.
class DailySpinFeature : public Feature {
public:
    DailySpinFeature() : Feature("DailySpinFeature") {}
};

void RegisterWelcomeBack(Registry& registry);
void RegisterDailySpin(Registry& registry);
void CheckWelcomeBack(const std::string& file, Problems& problems);
