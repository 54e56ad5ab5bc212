// Unlocks the hunt race, turns finds into places, runs league-ups and the end of the week, and saves all of it.
#pragma once

#include <string>

#include "ecs/feature.h"

class HuntRaceLeaderboardFeature : public Feature {
public:
    HuntRaceLeaderboardFeature();
};

std::string StoredWeekStart();  // "2027-01-02 03:00:00", or empty
