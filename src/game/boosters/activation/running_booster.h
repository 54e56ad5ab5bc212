// A compass or lantern that runs when the game is closed or killed goes on when its map is played again.
#pragma once

#include "ecs/reactive.h"

// The seconds for which a booster runs that has just become active: what was left of it, or else `full`.
float SecondsToRun(float full);

class SaveRunningBoosterSystem : public Reactive {
public:
    SaveRunningBoosterSystem();
};

class ResumeBoosterSystem : public Reactive {
public:
    ResumeBoosterSystem();
};
