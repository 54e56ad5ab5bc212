// The app's per-frame hub, independent of the game. Each frame it runs the session clock, actions posted by other
// threads, the listeners of Updated (first the player's data, then the systems), and then saving.
#pragma once

#include "app/hub/current_platform_data.h"
#include "base/core/clock.h"
#include "base/tasks/signal.h"

class FendralService {
public:
    Signal<float> LoadingProgressed;
    Signal<> Updated;   // once a frame, but not while the game is paused
    Signal<> Deinited;  // raised at shutdown; data written by listeners is still saved

    // Asks caches and pools to release what is not in use.
    Signal<> UnloadingUnused;
    void UnloadUnused();

    CurrentPlatformData CurrentPlatform;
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
