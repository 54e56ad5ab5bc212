#include "program/whole_game.h"

#include "app/startup/start_screens.h"
#include "ecs/places.h"
#include "engine/canvas/interface.h"
#include "engine/frame/engine.h"
#include "program/lists.h"
#include "ui/themes/themes.h"

// Comes before everything else, because nothing takes longer at the start than decoding the pictures of the splash.
static std::vector<Loader> Prepare(const Engine& engine) {
    ecs::CheckPlaces(ecs::UsedRows());
    Interface& interface = The<Interface>();
    AddStartScreens(interface);  // before all other views, because the template of the splash is built at once
    interface.Load(engine.Options().Folders.Content / "interface");
#ifndef DEBUG_PANEL
    interface.WatchesFiles = false;  // only authors change templates while the game runs
#endif
    UseSavedTheme();
    interface.PrefetchPicturesOf("SplashScreen");
    AddAllViews(interface);
    return AllLoaders();
}

WholeGame::WholeGame(Engine& engine) : WholeGame(engine, Prepare(engine)) {}

WholeGame::WholeGame(Engine& engine, std::vector<Loader> loaders)
    : publisher(engine),
      gate(publisher),
      playerServices(engine, publisher),
      app(engine, std::move(loaders), gate.Passed()) {
    gate.Init();
    publisher.Init();
}
