/*
 * Ties the loaders, the progress bar and the hub to the engine's frame and system events. The
 * constructor connects everything and launches Start, which waits for the gate, then for the
 * loaders, and then sets isComplete. Step runs during all of this, and that flag switches it, like
 * LowMemory, from loading to normal play.
 */
#include "app/startup/app_controller.h"

#include "app/hub/app_paused_service.h"
#include "app/hub/fendral_service.h"
#include "base/core/log.h"
#include "engine/canvas/interface.h"
#include "engine/frame/engine.h"
#include "engine/frame/frame_times.h"
#include "engine/scene/objects.h"

static Logger logger{"AppController"};

AppController::AppController(Engine& engine, std::vector<Loader> list, Task<> gate)
    : engine(engine), progress(The<Clock>()), loaders(life, std::move(list), "disable_splash_screen", profiler) {
    engine.AppStep = [this] { Step(); };
    engine.Pausing.Connect(life, [this] { SetPaused(true); });
    engine.Resumed.Connect(life, [this] { SetPaused(false); });
    engine.LowOnMemory.Connect(life, [this] { LowMemory(); });
    engine.Quitting.Connect(life, [this] { Quit(); });

    progress.TotalSteps = loaders.Count();
    loaders.LoaderFinished.Connect(life, [this] { progress.NextStep(); });
    loaders.AskToRetry = [this](std::string_view) { return screens.ShowFailure(); };
    Start(life, std::move(gate)).Forget();
}

AppController::~AppController() {
    // Comes first because the callback holds this, and the engine must not step a controller that
    // is being taken apart.
    engine.AppStep = {};
    The<Objects>().Clear();  // destroys the entities' views before the entities
    life.End();
}

Task<> AppController::Start(Scope&, Task<> gate) {
    co_await Frames(1);  // shows the first frame before loading starts
    if (gate.IsRunning()) {
        screens.ShowSplash();  // below the gate's screen, so that its pictures are decoded while the gate waits
        co_await gate;
    }
    co_await loaders.Load(life);
    isComplete = true;
    profiler.EndLoading();
    logger.Info("Loading finished.");
}

void AppController::Step() {
    // Frames are recorded until loading is complete, as the report is written right after that.
    if (!isComplete) profiler.SetFrame(static_cast<int>(The<Clock>().Frame()));
    // The hub is absent until it has been made, so early frames end here.
    FendralService* hub = Maybe<FendralService>();
    if (!hub) return;
    // After the last loader the value would creep on: with 4 loaders it goes from 1 towards 1.25.
    // The fixed 1 ends that.
    hub->SetLoadingProgress(isComplete ? 1 : progress.Value());
    hub->Update();
    if (isComplete && The<FrameTimes>().HasTimeToSpare()) The<Interface>().BuildNextTemplate();
}

void AppController::SetPaused(bool paused) {
    if (AppPausedService* service = Maybe<AppPausedService>()) service->SetPaused(paused);
}

void AppController::LowMemory() {
    logger.Info("OnLowMemory");
    if (!isComplete) {
        logger.Info("Unused assets stay in memory while the game is loading.");
        return;
    }
    logger.Info("Unloading unused assets.");
    The<FendralService>().UnloadUnused();
}

void AppController::Quit() {
    loaders.StopLoading();
    if (FendralService* hub = Maybe<FendralService>()) hub->Deinit();
}
