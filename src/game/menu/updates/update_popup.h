// Tells players in the middle of a map that there is a newer version, as often as the configuration wants.
#pragma once

#include "ecs/reactive.h"

class ShowForceUpdatePopupSystem : public Reactive {
public:
    ShowForceUpdatePopupSystem();
    void Initialise();

private:
    void CountFinds();

    int totalCollected = 0;  // frames with finds since the start
};
