#include "program/whole_game.h"

#include "app/startup/start_screens.h"
#include "ecs/places.h"
#include "engine/canvas/interface.h"
#include "engine/frame/engine.h"
#include "program/lists.h"
#include "ui/themes/themes.h"

// Comes before everything else, because nothing takes longer at the start than decoding the pictures of the splash.
static std::vector<Loader> Prepare(const Engine& engine, PerformanceService& profiler) {
    profiler.StartWatch("LoadingSequence");
    ecs::CheckPlaces(ecs::UsedRows());
    Interface& interface = The<Interface>();
    AddStartScreens(interface);  // before all other views, because the template of the splash is built at once
    interface.Load(engine.Options().Folders.Content / "interface");
#ifndef DEBUG_PANEL
    interface.WatchesFiles = false;  // only authors change templates while the game runs
#endif
    UseSavedTheme();
    interface.PrefetchPicturesOf("SplashScreen");
    std::vector<Loader> loaders = AllLoaders();
    profiler.StopWatch("LoadingSequence");

    profiler.StartWatch("FeatureService");
    AddAllViews(interface);
    profiler.StopWatch("FeatureService");
    return loaders;
}

WholeGame::WholeGame(Engine& engine)
    : loaders(Prepare(engine, profiler)),
      publisher(engine),
      gate(publisher),
      playerServices(engine, publisher),
      app(engine, std::move(loaders), gate.Passed()) {
    gate.Init();
    publisher.Init();
}
