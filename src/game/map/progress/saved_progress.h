// Saves what changes during play: the finds, the chosen level design, and whether the challenges tab was seen.
#pragma once

#include "app/data/saved_record.h"
#include "game/map/map_records.h"

// Runs before CollectSystem, so a find is saved one frame later. By then the last find has completed the map, and so it
// is not saved into the next round.
class AreaCollectedItemsUserDataSystem : public Reactive {
public:
    AreaCollectedItemsUserDataSystem();
    void TearDown() { Execute(); }  // saves the finds of the last frame
};

class SaveMapVariationUserDataSystem : public Reactive {
public:
    SaveMapVariationUserDataSystem();
};

using ChallengesSeenUserDataSystem = UserDataSystem<ChallengesSeen>;
