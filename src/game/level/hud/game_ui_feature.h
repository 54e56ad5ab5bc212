// Brings the interface of a map: the usual one at the start, that of a mode while it is played.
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
