// The analytics events that describe a level. They need the LevelTrackingInfo of a loaded map.
#pragma once

#include <string>
#include <string_view>

#include "ecs/entity.h"

void TrackTrovaraLevelStart();
void TrackTrovaraUnlockedArea(std::string_view areaId);  // reported as a new start of the same level
void TrackTrovaraItemCollect(GameEntity item);
void TrackTrovaraLevelEnd(std::string result);  // "complete", "exit" or "fail"
void TrackTrovaraTLELevelEnd(bool isCompletedAllMaps);

// A hunt frenzy is reported as a level inside the level.
struct HuntFrenzyFacts {
    float DurationSeconds = 0, RemainingSeconds = 0;
    int ItemsRequired = -1;  // -1 is not reported
};
void TrackHuntFrenzyEventStart(const HuntFrenzyFacts& frenzy);
void TrackTrovaraHuntFrenzyEventEnd(const HuntFrenzyFacts& frenzy, std::string result);
