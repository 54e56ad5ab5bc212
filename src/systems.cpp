#include "app/systems/app_systems.h"
#include "app/systems/game_switcher_service.h"
#include "ecs/contexts.h"
#include "ecs/steps.h"
#include "lists.h"

void AddAllSystems(AppSystems& systems) {
    // Back key and loading overlay stand here.
    systems.Add<ViewBarrier>();
    // Stacks of screens, blockers of the game's interface, views of entities and sounds stand here: a popup that the
    // game asks for is there in the same frame.

    systems.Add<EventsOf<AppContext>>();
    systems.Add<EventsOf<InputContext>>();
    systems.Add<EventsOf<GameStateContext>>();
    systems.Add<EventsOf<AudioContext>>();
    systems.Add<EventsOf<GameContext>>();
    systems.Add<EventsOf<BattlePassContext>>();

    systems.Add<AfterEventsBarrier>();
    systems.Add<SwitchGameSystem>();

    systems.Add<CleanupOf<AppContext>>();
    systems.Add<CleanupOf<InputContext>>();
    systems.Add<CleanupOf<GameContext>>();
    systems.Add<CleanupOf<BattlePassContext>>();
    systems.Add<CleanupOf<GameStateContext>>();
    systems.Add<CleanupOf<AudioContext>>();
}
