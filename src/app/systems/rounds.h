// For a game that is played in rounds, each with one score. Such a game adds these to its systems.
#pragma once

#include "ecs/reactive.h"

// A round begins with a score of 0. Asked for again while it runs, it just goes on.
class StartRoundSystem : public Reactive {
public:
    StartRoundSystem();
};

class HighScoreSystem : public Reactive {
public:
    HighScoreSystem();
};

// The best score of each game is kept on the device. It stands behind HighScoreSystem, to save in the same frame.
class HighScoreUserDataSystem : public Reactive {
public:
    HighScoreUserDataSystem();
    void Initialise(GameStateContext& state);
};
