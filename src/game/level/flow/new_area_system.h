// Opens the popup that announces an area which the player has just unlocked.
#pragma once

#include "ecs/reactive.h"

class AnnounceNewAreaSystem : public Reactive {
public:
    AnnounceNewAreaSystem();
    void Initialise();

private:
    Subscriptions listeners;
};
