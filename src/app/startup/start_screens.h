// What the player sees while the game starts.
#pragma once

#include "base/tasks/task.h"
#include "engine/canvas/canvas.h"

class Interface;

class StartScreens {
public:
    StartScreens();  // with a plain one, as no picture is there yet

    void ShowSplash();  // until the game's first screen is up
    void EndFirst();

    // The game cannot be played without what has failed. Ends when the player wants to try again.
    Task<> TellOfFailure();

private:
    Task<> EndWithTheGamesFirst(Scope& life);

    Canvas canvas;
    View *first, *splash = nullptr;
    Scope life{"start screens"};
};

void AddStartScreens(Interface& interface);
