#include "program/whole_game.h"

#include "ecs/places.h"
#include "engine/canvas/interface.h"
#include "engine/frame/engine.h"
#include "program/lists.h"
#include "ui/themes/themes.h"

// Before anything is shown.
static std::vector<Loader> Prepare(const Engine& engine) {
    ecs::CheckPlaces(ecs::UsedRows());
    AddAllViews(The<Interface>());
    The<Interface>().Load(engine.Options().Folders.Content / "interface");
    UseSavedTheme();
    The<Interface>().PrefetchPicturesOf("SplashScreen");  // decoded while the first loaders run
    return AllLoaders();
}

WholeGame::WholeGame(Engine& engine)
    : publisher(engine),
      gate(publisher),
      playerServices(engine, publisher),
      app(engine, Prepare(engine), gate.Passed()) {
    gate.Init();
    publisher.Init();
}
