// Keeps in the player's data what changes while a map is played: its finds, its level design, and whether the
// challenges were looked at.
#pragma once

#include "base/tasks/scope.h"
#include "ecs/reactive.h"

// Stands before collecting, so a find is saved in the frame behind it; by then the last one has completed the map, and
// nothing is saved for the next round.
class AreaCollectedItemsUserDataSystem : public Reactive {
public:
    AreaCollectedItemsUserDataSystem();
    void TearDown() { Execute(); }  // found in the very last frame
};

class SaveMapVariationUserDataSystem : public Reactive {
public:
    SaveMapVariationUserDataSystem();
};

class ChallengesSeenUserDataSystem : public Reactive {
public:
    ChallengesSeenUserDataSystem();
    void Initialise();

private:
    Scope life{"ChallengesSeen"};
};
