// The app's life cycle. It shows the start screens, runs the loaders, then updates the hub once a frame and forwards
// the system's pause, low-memory and quit events.
#pragma once

#include <vector>

#include "app/loading/loader_collection.h"
#include "app/loading/loading_progress.h"
#include "app/loading/performance_service.h"
#include "app/startup/start_screens.h"
#include "app/systems/game_state_service.h"
#include "app/tracking/tracking.h"
#include "ecs/contexts.h"

class Engine;

class AppController {
public:
    // The loaders start when the gate has completed.
    AppController(Engine& engine, std::vector<Loader> loaders, Task<> gate = {});
    ~AppController();

private:
    Task<> Start(Scope& app, Task<> gate);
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
    PerformanceService& profiler = The<PerformanceService>();
    Provided<LoaderCollection> loaders;
    Provided<StartScreens> screens;
    bool isComplete = false;
};
