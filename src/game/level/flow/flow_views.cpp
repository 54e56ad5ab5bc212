/*
 * Registers the view classes of this flow with the interface, some under a name of their own and
 * others without one. Tap to play has its own function for this.
 */
#include "game/level/flow/flow_views.h"

#include "engine/canvas/interface.h"
#include "game/level/flow/early_unlock_popup.h"
#include "game/level/flow/home_confirm_popup.h"
#include "game/level/flow/level_end_animation.h"
#include "game/level/flow/map_complete_popups.h"
#include "game/level/flow/medal_panel.h"
#include "game/level/flow/new_area_popup.h"
#include "game/level/flow/reward_popup.h"
#include "game/level/flow/tap_to_play.h"
#include "game/level/flow/timeout_popup.h"

void AddFlowViews(Interface& interface) {
    AddTapToPlay(interface);
    interface.AddClass<LevelEndAnimation>();
    // This name is not that of the class: it has a prefix with a space and lacks the ending View,
    // so whatever refers to it must spell it exactly so.
    interface.AddClass<UnlockNextAreaPopupView>("Trovara UnlockNextAreaPopup");
    interface.AddClass<MapCompleteUnlockPopupView>("MapCompleteUnlockPopup");
    interface.AddClass<MapCompletePopupView>("MapCompletePopup");
    interface.AddClass<LevelMedalPanel>();
    interface.AddClass<GameModeRewardPopup>();
    interface.AddClass<TimeModeTimeoutPopupView>("TimeModeTimeoutPopup");
    interface.AddClass<HomeConfirmPopupView>("HomeConfirmPopup");
    interface.AddClass<EarlyUnlockNextMapPopupView>("Trovara EarlyUnlockNextMapPopup");
}
