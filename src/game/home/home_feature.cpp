/*
 * Opens and closes the home screen in reply to records in the game context. A HomeRequest clears
 * the popups, brings up the screen and unloads the map; a finished map load closes the screen
 * again. The screen lists the worlds of the default progression, and a tap on a row requests that
 * world's classic map.
 */
#include "game/home/home_feature.h"

#include "base/fields.h"
#include "ecs/reactive.h"
#include "engine/canvas/interface.h"
#include "game/content/map_user_data.h"
#include "game/content/progression_service.h"
#include "game/content/world_data.h"
#include "game/content/world_progress.h"
#include "game/home/home_records.h"
#include "game/map/loading/level_provider.h"
#include "game/map/map_service.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"

template <class F>
void Fields(F& f, WorldRow& r) {
    f("Id", r.Id), f("Name", r.Name), f("Picture", r.Picture), f("IsOpen", r.IsOpen), f("IsCompleted", r.IsCompleted);
}

namespace {

void OpenHome() {
    The<ModalService>().CloseAllPopups();
    // A second request while home is already open must not create another screen.
    if (!The<ModalService>().HasScreen<HomeScreen>()) CreateGameScreen("Trovara MainMenu");
    The<LevelProvider>().UnloadCurrentMap();
    // From now on, Initialise requests home as soon as the game starts.
    saved::MenuDiscovered.Set(true);
}

class HomeRequestSystem : public Reactive {
public:
    // The system reacts to the record being added, so creating a HomeRequest is enough to get
    // home.
    HomeRequestSystem() : Reactive(Added<HomeRequest>(), [](std::span<const GameEntity>) { OpenHome(); }) {}
    // Who has been there before begins there.
    void Initialise(GameContext& game) {
        if (saved::MenuDiscovered.Get()) game.Create(HomeRequest{});
    }
};

class CloseHomeOnMapSystem : public Reactive {
public:
    CloseHomeOnMapSystem()
        : Reactive(Added<MapLoadFinished>(),
                   [](std::span<const GameEntity>) { The<ModalService>().CloseModal<HomeScreen>(); }) {}
};

}  // namespace

HomeFeature::HomeFeature() : Feature("HomeFeature") {
    Add<CloseHomeOnMapSystem>();
    Add<HomeRequestSystem>();  // whoever leaves in the moment in which the map is there gets home
}

void HomeScreen::OnLinked() {
    std::vector<WorldRow> rows;
    for (const WorldData* world : WorldsOnProgression(ProgressionType::Default)) {
        // The rows are a snapshot taken on linking; progress made later shows when the screen is
        // linked again.
        rows.push_back({world->Id, world->Name, world->IconRef.Key, IsUnlocked(*world),
                        IsModeCompleted(*world, GameMode::Classic, ProgressionType::Default)});
    }
    Worlds.Show(std::move(rows));
    // Has to follow Show, which provides the rows. A locked world's row is disabled here, and Play
    // does not test the lock again.
    for (int i = 0; i < Worlds.Count(); ++i) Worlds.Row(i).SetEnabled(Worlds[i].IsOpen);
}

// The row holds only the id, so the world is looked up again. An unknown id or a world without a
// classic map makes the tap do nothing.
void HomeScreen::Play(const Act& act) {
    const WorldData* world = FindWorld(Worlds[act.Row].Id);
    const MapData* map = world ? ClassicMap(*world) : nullptr;
    if (map) RequestMap(*map, "home_menu", "progression");
}

// The name has to be the one that OpenHome passes to CreateGameScreen.
void AddHomeViews(Interface& interface) { interface.AddClass<HomeScreen>("Trovara MainMenu"); }
