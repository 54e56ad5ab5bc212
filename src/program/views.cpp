/*
 * Fills the two collections from which the game builds what is seen: Interface for views and
 * Templates for things. Each function adds the shared parts by hand and then sends a Registry
 * through RegisterFeatures, where the features add theirs.
 */
#include "app/startup/registry.h"
#include "app/startup/start_screens.h"
#include "app/systems/safe_area_camera.h"
#include "engine/canvas/interface.h"
#include "program/lists.h"
#include "ui/debug/debug_panel.h"
#include "ui/effects/effect_view.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/screens/pause_button.h"
#include "ui/sound/muteable_audio_source_view.h"
#include "ui/system_popups/system_popups.h"
#include "ui/texts/world_label.h"
#include "ui/timers/timer_view.h"
#include "ui/widgets/dropdown.h"

void AddAllViews(Interface& interface) {
    UseModalViews(interface);
    AddLoadingView(interface);
    interface.AddClass<PauseButton>();
    interface.AddClass<TimerView>();
    AddDropdown(interface);
    AddDebugPanelView(interface);
    AddSystemPopups(interface);
    AddStartScreens(interface);

    // Only Views is set, so Things keeps its default in this pass; AddAllThings does the reverse.
    Registry registry({.Views = &interface});
    RegisterFeatures(registry);
}

void AddAllThings(Templates& templates) {
    AddSafeAreaCamera(templates);
    AddEffects(templates);
    AddWorldLabel(templates);
    AddMuteableAudioSourceView(templates);

    Registry registry({.Things = &templates});
    RegisterFeatures(registry);
}
