// Shows the update popup during a map, as often as the configuration says.
#pragma once

#include "ecs/reactive.h"
#include "game/map/sessions/calm_moment.h"

class ShowForceUpdatePopupSystem : public Reactive {
public:
    ShowForceUpdatePopupSystem();
    void Initialise();

private:
    void CountFinds();

    int totalCollected = 0;  // frames with a find since the game started
    bool wasShown = false;
    CalmMoment calm;
};
