// The screens shown during start-up.
#pragma once

#include "base/tasks/task.h"
#include "engine/canvas/canvas.h"

class Interface;

class StartScreens {
public:
    StartScreens();  // shows a plain screen, because no picture is loaded yet

    void ShowSplash();  // stays until the game's first screen is shown
    void EndFirst();

    // Reports that an essential loader failed. Completes when the player chooses to retry.
    Task<> ShowFailure();

private:
    Task<> HideSplashWhenGameIsReady(Scope& life);

    Canvas canvas;
    View *first, *splash = nullptr;
    Scope life{"start screens"};
};

void AddStartScreens(Interface& interface);
