// What the player sees while the game starts.
#pragma once

#include "base/task.h"
#include "engine/canvas/view.h"

class Interface;

// Stands until the game's first screen is up.
class SplashScreen : public View {
public:
    void Describe(Names& names) override;
    void OnStart() override;
    void OnFrame() override;

private:
    Value<float> Progress;
    Widget Scene;
};

// The game cannot be played without what has failed.
class StartFailedPopup : public View {
public:
    void Describe(Names& names) override;
    Task<> Answered() const { return answer.Asked(); }

private:
    void TryAgain();

    Answer<> answer{Life};
};

void AddStartScreens(Interface& interface);
