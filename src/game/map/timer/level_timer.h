// Runs the timer of timed modes: a countdown that ends the map, or a stopwatch. Start it with a StartLevelTimerRequest.
// To add time, replace LevelTimer and, after a timeout, clear LevelTimerStopped.
#pragma once

#include "ecs/feature.h"
#include "ecs/reactive.h"

void PauseLevelTimer(bool isPaused);  // does nothing without a timer

class StartLevelTimerSystem : public Reactive {
public:
    StartLevelTimerSystem();
};

// Saves a countdown, so that it resumes where the player left the map.
class SaveLevelTimerSystem : public Reactive {
public:
    SaveLevelTimerSystem();
    void TearDown();
};

// Advances the timer once for each second of play. It is not part of the feature, because it runs after all modes: what
// was found in the frame in which the time runs out still counts.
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
