// What runs once a frame, whatever game is played: the session's clock, actions of other threads, saving, then whoever
// hears Updated: the player's data first, then the systems.
#pragma once

#include "base/core/clock.h"
#include "base/tasks/signal.h"

class FendralService {
public:
    Signal<float> LoadingProgressed;
    Signal<> Updated;   // once a frame, but not while the game is paused
    Signal<> Deinited;  // the last moment; what is saved now is kept

    // Whoever keeps things that nobody uses just now lets them go.
    Signal<> UnloadingUnused;
    void UnloadUnused();

    DateTime AppInstall;  // when the game was first started
    bool IsFirstSession = false;

    float LoadingProgress() const { return loadingProgress; }  // of the start-up, 0 to 1
    void SetLoadingProgress(float value);

    // The app calls these.
    void Update();
    void Deinit();

private:
    float loadingProgress = 0;
};
