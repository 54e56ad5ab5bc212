/*
 * Adds the systems of the program in the order that their work in a frame depends on. The games
 * put their own systems behind ViewBarrier, and the popups, views and sounds that follow can
 * answer to them in the same frame. Then the contexts send their events, SwitchGameSystem has its
 * turn once these are out, and the cleanup of the contexts ends the list.
 */
#include "app/systems/app_systems.h"
#include "app/systems/game_switcher_service.h"
#include "ecs/contexts.h"
#include "ecs/steps.h"
#include "program/lists.h"
#include "ui/debug/debug_panel.h"
#include "ui/game_ui/game_ui_view.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/go_back.h"
#include "ui/modals/modal_feature.h"
#include "ui/sound/beats.h"
#include "ui/sound/sounds.h"
#include "ui/views/views.h"

void AddAllSystems(AppSystems& systems) {
#ifdef DEBUG_PANEL
    systems.Add<DebugPanel>(AllDebugPages());
#endif
    systems.Add<GoBackSystem>();
    systems.Add<AsyncLoadingSystem>();
    systems.Add<ViewBarrier>();
    // After the game's systems and before the events: a popup that the game requests opens in the same frame, and its
    // view is told of that frame's changes.
    systems.Add<ModalFeature>();
    systems.Add<GameUiModalStackBlockerSystem>();
    systems.Add<AddViewSystem>();
    systems.Add<MusicSystem>();
    systems.Add<PlayAudioSystem>();
    systems.Add<BeatCounterSystem>();
    systems.Add<PatternCounterSystem>();

    systems.Add<EventsOf<AppContext>>();
    systems.Add<EventsOf<InputContext>>();
    systems.Add<EventsOf<GameStateContext>>();
    systems.Add<EventsOf<AudioContext>>();
    systems.Add<EventsOf<GameContext>>();
    systems.Add<EventsOf<BattlePassContext>>();

    systems.Add<AfterEventsBarrier>();
    systems.Add<SwitchGameSystem>();

    // These are the same six contexts as in the events above, so a new context belongs in both
    // lists.
    systems.Add<CleanupOf<AppContext>>();
    systems.Add<CleanupOf<InputContext>>();
    systems.Add<CleanupOf<GameContext>>();
    systems.Add<CleanupOf<BattlePassContext>>();
    systems.Add<CleanupOf<GameStateContext>>();
    systems.Add<CleanupOf<AudioContext>>();
}
