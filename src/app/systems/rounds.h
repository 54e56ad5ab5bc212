// Systems for a game that is played in rounds with one score each. Such a game adds them to its own systems.
#pragma once

#include "ecs/reactive.h"

// Starts a round with a score of 0. A request during a running round lets that round continue.
class StartRoundSystem : public Reactive {
public:
    StartRoundSystem();
};

class HighScoreSystem : public Reactive {
public:
    HighScoreSystem();
};

// Saves each game's high score on the device. It must run after HighScoreSystem to save in the same frame.
class HighScoreUserDataSystem : public Reactive {
public:
    HighScoreUserDataSystem();
    void Initialise(GameStateContext& state);
};
