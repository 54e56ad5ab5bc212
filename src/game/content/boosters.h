// The boosters as they are configured.
#pragma once

#include <string>

enum class ConsumableType;
struct BoosterData;

const BoosterData* FindBooster(ConsumableType type);  // null where it is not configured
std::string FilledDescription(const BoosterData& booster);
