// Runs the clock of modes that have one: a countdown that ends the map, or a stopwatch. Who starts it makes a
// StartLevelTimerRequest; who gives time replaces LevelTimer and, after a time-out, clears LevelTimerStopped.
#pragma once

#include "ecs/feature.h"
#include "ecs/reactive.h"

void PauseLevelTimer(bool isPaused);  // where one runs

class StartLevelTimerSystem : public Reactive {
public:
    StartLevelTimerSystem();
};

// A countdown goes on where the player left the map.
class SaveLevelTimerSystem : public Reactive {
public:
    SaveLevelTimerSystem();
    void TearDown();
};

// Once for each second of play.
class UpdateLevelTimerSystem : public Reactive {
public:
    UpdateLevelTimerSystem();
};

class StopLevelTimerSystem : public Reactive {
public:
    StopLevelTimerSystem();
};

class LevelTimerFeature : public Feature {
public:
    LevelTimerFeature();
};
