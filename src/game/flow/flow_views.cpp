/*
 * Registers the view classes of the game flow with the interface, from the tap to play to the
 * popups at the end of a map. Some classes are registered under an explicit name, others without
 * one, and the tap to play brings its own function.
 */
#include "game/flow/flow_views.h"

#include "engine/canvas/interface.h"
#include "game/flow/early_unlock_popup.h"
#include "game/flow/home_confirm_popup.h"
#include "game/flow/level_end_animation.h"
#include "game/flow/map_complete_popups.h"
#include "game/flow/medal_panel.h"
#include "game/flow/new_area_popup.h"
#include "game/flow/reward_popup.h"
#include "game/flow/tap_to_play.h"
#include "game/flow/timeout_popup.h"

void AddFlowViews(Interface& interface) {
    AddTapToPlay(interface);
    interface.AddClass<LevelEndAnimation>();
    // The prefix and the space are part of the registered name, so code that opens this popup by
    // name has to spell it in the same way.
    interface.AddClass<UnlockNextAreaPopupView>("Trovara UnlockNextAreaPopup");
    interface.AddClass<MapCompleteUnlockPopupView>("MapCompleteUnlockPopup");
    interface.AddClass<MapCompletePopupView>("MapCompletePopup");
    interface.AddClass<LevelMedalPanel>();
    interface.AddClass<GameModeRewardPopup>();
    interface.AddClass<TimeModeTimeoutPopupView>("TimeModeTimeoutPopup");
    interface.AddClass<HomeConfirmPopupView>("HomeConfirmPopup");
    interface.AddClass<EarlyUnlockNextMapPopupView>("Trovara EarlyUnlockNextMapPopup");
}
