// Each find sounds; those in quick succession one step higher each.
#pragma once

#include "ecs/reactive.h"

class PlaySoundOnCollectedElementSystem : public Reactive {
public:
    PlaySoundOnCollectedElementSystem();

private:
    void Play();

    int step = 1;
    double last = -1e9;  // find, in seconds
};
