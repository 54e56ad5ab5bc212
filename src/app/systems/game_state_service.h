// Whether the game's first screen is shown. Until then no ad or dialog may appear.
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
