// Shows the update popup during a map, as often as the configuration says.
#pragma once

#include "ecs/reactive.h"

class ShowForceUpdatePopupSystem : public Reactive {
public:
    ShowForceUpdatePopupSystem();
    void Initialise();

private:
    bool IsDue() const;
    void Open();

    int totalCollected = 0;  // frames with a find since the game started
    bool wasShown = false;
};
