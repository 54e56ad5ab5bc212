/*
 * Carries out game switches in two stages. SwitchGame only keeps the parameters and leaves a
 * RequestGameSwitch in the app context; SwitchGameSystem picks it up when the systems run and
 * calls Switch. That ends the active game, if there is one, and then begins the requested one.
 * Entities are tagged with the name of the game in which they were created, which is how TearDown
 * finds what to destroy.
 */
#include "app/systems/game_switcher_service.h"

#include "app/config/config_catalog.h"
#include "app/data/user_data.h"
#include "app/hub/fendral_service.h"
#include "app/systems/app_systems.h"
#include "app/systems/game_records.h"
#include "app/systems/game_state_service.h"
#include "base/core/log.h"
#include "ecs/contexts.h"

namespace {

const Logger logger{"GameSwitcherService"};

// Entities that are created from now on belong to this game and end with it.
void TagNewEntities(std::string_view game) {
    Game().TagNew(game);
    The<GameStateContext>().TagNew(game);
    The<ConfigContext>().TagNew(game);
    The<AudioContext>().TagNew(game);
}

void TearDown(std::string_view game) {
    The<ViewBarrier>().TearDown();
    The<AfterEventsBarrier>().TearDown();

    for (const GameEntity entity : Game().Tagged(game)) {
        entity.Set<Destroyed>(true);
        entity.Set<Pooled>(false);  // its view is destroyed too, instead of going back to the pool
    }
    for (const GameStateEntity entity : The<GameStateContext>().Tagged(game)) entity.Set<Destroyed>(true);
    AppSystems& systems = The<AppSystems>();
    // Runs the old game's systems once more with the marked entities, so the two slots may be
    // cleared only further down.
    systems.Execute();
    systems.Cleanup();

    // Also destroys entities that listeners created just now. The next game must not receive these removal events.
    const auto end = [&](auto& context) {
        for (const auto entity : context.Tagged(game)) entity.Destroy();
        context.DeliverEvents();
    };
    end(The<GameStateContext>());
    end(The<ConfigContext>());
    end(The<AudioContext>());
    end(Game());
    The<BattlePassContext>().DestroyAll();
    The<BattlePassContext>().DeliverEvents();
    The<ViewBarrier>().Clear();
    The<AfterEventsBarrier>().Clear();
    if (ConfigCatalog* configs = Maybe<ConfigCatalog>()) configs->EndReplacements();
    The<FendralService>().UnloadUnused();
}

void Begin(IGame& game) {
    ViewBarrier& systems = The<ViewBarrier>();
    AfterEventsBarrier& afterEvents = The<AfterEventsBarrier>();
    game.AddSystems(systems, afterEvents);
    // Both slots are filled before either is initialised. They also execute here, since this
    // frame's pass through the list is already behind them.
    for (Feature* feature : {static_cast<Feature*>(&systems), static_cast<Feature*>(&afterEvents)}) {
        feature->Initialise();
        feature->Execute();
    }
}

void Switch(const std::string& name) {
    AppContext& app = The<AppContext>();
    if (const AppEntity active = app.Holder<ActiveGame>()) {
        TearDown(active.Get<GameRecord>().GameName);
        active.Set<ActiveGame>(false);
        // With an empty tag, what is created from here on belongs to no game.
        TagNewEntities({});
    }
    // Looked up after the old game has ended, so the same name restarts it. An empty name matches
    // no game and is no error; an unknown one is logged, but the old game has ended by then.
    if (const AppEntity next = app.FindBy<GameRecord>(name)) {
        next.Set<ActiveGame>(true);
        TagNewEntities(name);
        Begin(*next.Get<GameRecord>().Game);
    } else if (!name.empty()) {
        logger.Error("there is no game '{}'", name);
    }
    // Comes last, because systems read the parameters while Begin initialises them.
    The<GameSwitcherService>().ClearParameters();
}

}  // namespace

GameSwitcherService::GameSwitcherService(std::vector<std::unique_ptr<IGame>> given, std::string first)
    : games(std::move(given)) {
    AppContext& app = The<AppContext>();
    for (const auto& game : games) app.Create(GameRecord{std::string(game->Name()), game.get()});

    // A single game "Park" becomes the first one by itself; with "Park" and "Harbour" and no name
    // given, none does.
    if (first.empty() && games.size() == 1) first = games[0]->Name();
    if (!first.empty()) {
        app.Replace(RequestGameSwitch{std::move(first)});
    } else {
        // No game is going to begin that could report itself ready, so whatever waits for this
        // would wait on.
        The<GameStateService>().SetGameReady(true);
    }
}

void GameSwitcherService::SwitchGame(std::string name, std::vector<std::any> given) {
    parameters = std::move(given);
    The<AppContext>().Replace(RequestGameSwitch{name});
    GameSwitched.Raise(name);
    if (UserData* data = Maybe<UserData>()) data->Load();
}

SwitchGameSystem::SwitchGameSystem()
    : Reactive(Added<RequestGameSwitch>(), [](AppEntity request) {
          // Copied, because the record goes with the entity. The request is destroyed before the
          // switch, so that one made during the switch is not lost with it.
          const std::string name = request.Get<RequestGameSwitch>().Value;
          request.Destroy();
          Switch(name);
      }) {}
