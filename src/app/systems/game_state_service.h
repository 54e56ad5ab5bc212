// Whether the game's first screen is up. Until then nothing may come between: no ad, no question.
#pragma once

#include "base/tasks/signal.h"

class GameStateService {
public:
    Signal<bool> ReadyChanged;

    bool IsGameReady() const { return isGameReady; }
    void SetGameReady(bool value) {
        if (isGameReady == value) return;
        isGameReady = value;
        ReadyChanged.Raise(value);
    }

private:
    bool isGameReady = false;
};
