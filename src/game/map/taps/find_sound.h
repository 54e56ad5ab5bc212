// Plays a sound for each find. Finds in quick succession rise in pitch.
#pragma once

#include "ecs/reactive.h"

class PlaySoundOnCollectedElementSystem : public Reactive {
public:
    PlaySoundOnCollectedElementSystem();

private:
    void Play();

    int step = 1;
    double last = -1e9;  // the time of the last find, in seconds
};
