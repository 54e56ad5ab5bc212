// Plays a sound for each find. Finds that follow each other climb a scale.
#pragma once

#include "ecs/reactive.h"

class PlaySoundOnCollectedElementSystem : public Reactive {
public:
    PlaySoundOnCollectedElementSystem();

private:
    void Play();

    int note = 0;
    double last = -1e9;  // the time of the last find, in seconds
};
