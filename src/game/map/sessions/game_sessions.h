// Keeps the session record, and counts the seconds that the player really spends on a map or at home. Timers that must
// stand still during popups, ads and tutorials advance on SecondsOnGamePlay.
#pragma once

#include "ecs/feature.h"

// With `verboseLog`, these queries write the reason for an interruption to the debug log.
bool IsSessionInterrupted(bool allowModalUi, bool verboseLog = false);

struct GameplayQuery {
    bool AllowBoosterUsage = false, AllowTutorialUsage = false;
    bool VerboseLog = false;
};
bool IsUserOnGameplay(GameplayQuery query);
bool IsUserOnMainMenu(bool verboseLog = false);  // open popups do not count
bool IsUserOnGamePlayOrMainMenu(GameplayQuery query);

class GameSessionFeature : public Feature {
public:
    GameSessionFeature();
};
