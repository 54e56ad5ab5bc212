// These systems create the default HUD at the start, and switch to a mode's own HUD while that mode is played.
#pragma once

#include "ecs/reactive.h"

class InitializeGameUiSystem {
public:
    void Initialise();
};

class SwitchGameUiSystem : public Reactive {
public:
    SwitchGameUiSystem();
};
