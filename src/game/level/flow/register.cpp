/*
 * Makes the configurations and views of the level flow known to the registry, so that popups can
 * be created by the name of their template. It has to run before the first of them is created or
 * its configuration is read.
 */
#include "game/level/flow/register.h"

#include "app/startup/registry.h"
#include "game/level/flow/early_unlock_popup.h"
#include "game/level/flow/flow_config.h"
#include "game/level/flow/generic_chest_popup.h"
#include "game/level/flow/home_confirm_popup.h"
#include "game/level/flow/initial_main_menu_view.h"
#include "game/level/flow/level_end_animation.h"
#include "game/level/flow/map_complete_popups.h"
#include "game/level/flow/map_modes_popup.h"
#include "game/level/flow/map_result_popup.h"
#include "game/level/flow/medal_panel.h"
#include "game/level/flow/new_area_popup.h"
#include "game/level/flow/next_area_reward_config.h"
#include "game/level/flow/reward_popup.h"
#include "game/level/flow/timeout_popup.h"

void RegisterFlow(Registry& registry) {
    RegisterGenericChest(registry);
    registry.AddConfig<FlowConfig>("Trovara");
    // Shares the name "Trovara" with FlowConfig, so the keys of both come from the same
    // configuration and must differ.
    registry.AddConfig<NextAreaRewardConfig>("Trovara");
    AddInitialMainMenu(registry);
    registry.AddView<LevelEndAnimation>();
    // The name must be exactly the one given to CreateGamePopup when an area is announced,
    // including the space.
    registry.AddView<UnlockNextAreaPopupView>("Trovara UnlockNextAreaPopup");
    registry.AddView<MapCompleteUnlockPopupView>("MapCompleteUnlockPopup");
    registry.AddView<MapCompletePopupView>("MapCompletePopup");
    registry.AddView<MapModesPopupView>("MapModesPopup");
    // The same class serves a second template, so a change to it affects both popups.
    registry.AddView<MapModesPopupView>("EliteHuntLevelSelectionPopup");
    registry.AddView<EliteHuntButtonPanel>();
    registry.AddView<MapResultPopupView>("MapResultPopup SpecialMode Success");
    registry.AddView<LevelMedalPanel>();
    registry.AddView<GameModeRewardPopup>();
    registry.AddView<TimeModeTimeoutPopupView>("TimeModeTimeoutPopup");
    registry.AddView<TimeoutScoreView>();
    registry.AddView<HomeConfirmPopupView>("HomeConfirmPopup");
    registry.AddView<EarlyUnlockNextMapPopupView>("Trovara EarlyUnlockNextMapPopup");
}
