// Plays tutorials, and offers that of a mode to those who play it for the first time.
#pragma once

#include "base/tasks/task.h"
#include "ecs/feature.h"
#include "ecs/reactive.h"

struct TutorialData;

class TutorialSystem : public Reactive {
public:
    TutorialSystem();
    void Initialise(GameContext& game);

private:
    void Start(const TutorialData& tutorial);

    Scope playing{"tutorial"};
    Subscriptions listeners;
};

class ModeTutorialSystem : public Reactive {
public:
    ModeTutorialSystem();
};

class TutorialFeature : public Feature {
public:
    TutorialFeature() : Feature("TutorialFeature") {
        Add<TutorialSystem>();
        Add<ModeTutorialSystem>();
    }
};
