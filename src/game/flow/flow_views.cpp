#include "game/flow/flow_views.h"

#include "engine/canvas/interface.h"
#include "game/flow/early_unlock_popup.h"
#include "game/flow/home_confirm_popup.h"
#include "game/flow/map_complete_popups.h"
#include "game/flow/new_area_popup.h"
#include "game/flow/reward_popup.h"
#include "game/flow/tap_to_play.h"

void AddFlowViews(Interface& interface) {
    AddTapToPlay(interface);
    interface.AddClass<UnlockNextAreaPopupView>("Trovara UnlockNextAreaPopup");
    interface.AddClass<MapCompleteUnlockPopupView>("MapCompleteUnlockPopup");
    interface.AddClass<MapCompletePopupView>("MapCompletePopup");
    interface.AddClass<GameModeRewardPopup>();
    interface.AddClass<HomeConfirmPopupView>("HomeConfirmPopup");
    interface.AddClass<EarlyUnlockNextMapPopupView>("Trovara EarlyUnlockNextMapPopup");
}
