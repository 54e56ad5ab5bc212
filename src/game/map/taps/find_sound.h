// Plays a sound for each find. Finds that follow each other climb a scale.
#pragma once

#include <string>

#include "ecs/reactive.h"

// Plays what follows from a find a moment after the sound of that find, which begins in the same frame.
void PlayAfterFind(std::string clip);

class PlaySoundOnCollectedElementSystem : public Reactive {
public:
    PlaySoundOnCollectedElementSystem();

private:
    void Play();

    int note = 0;
    double last = -1e9;  // the time of the last find, in seconds
};
