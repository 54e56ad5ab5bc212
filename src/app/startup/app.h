// The game between the first frame and the last: shows that it starts, lets the loaders do their work, then runs the
// hub once a frame and passes on what the phone says.
#pragma once

#include <vector>

#include "app/startup/loader_collection.h"
#include "app/startup/loading_progress.h"
#include "app/startup/performance_service.h"
#include "app/startup/start_screens.h"
#include "app/systems/game_state_service.h"
#include "app/tracking/tracking.h"
#include "ecs/contexts.h"

class Engine;

class App {
public:
    App(Engine& engine, std::vector<Loader> loaders);
    ~App();

private:
    Task<> Start(Scope& app);
    void Step();
    void SetPaused(bool paused);
    void LowMemory();
    void Quit();

    Engine& engine;
    Scope life{"app"};
    Contexts contexts;
    Provided<Tracking> tracking;
    Provided<GameStateService> gameState;
    Provided<LoadingProgress> progress;
    PerformanceService profiler;
    Provided<LoaderCollection> loaders;
    Provided<StartScreens> screens;
    bool isComplete = false;
};
