/*
 * Makes the HUD's configs and views known to the registry in a single call, which has to come
 * before any of them is asked for. Some views are registered under an explicit name and the others
 * by their type alone. An explicit name is a contract with the code that creates the view, so both
 * sides must change together.
 */
#include "game/level/hud/register.h"

#include "app/startup/registry.h"
#include "game/economy/no_ads/no_ads_features.h"
#include "game/level/hud/bottom_bar.h"
#include "game/level/hud/find_popup.h"
#include "game/level/hud/flying_elements.h"
#include "game/level/hud/get_extra_item_with_rv_option_view.h"
#include "game/level/hud/hud_config.h"
#include "game/level/hud/item_card.h"
#include "game/level/hud/items_list.h"
#include "game/level/hud/mode_colors.h"
#include "game/level/hud/no_ads_button.h"
#include "game/level/hud/no_ads_popup_view.h"
#include "game/level/hud/road_map.h"
#include "game/level/hud/tap_to_start_timer_panel_view.h"
#include "game/level/hud/timer_style.h"
#include "game/level/hud/timers.h"
#include "game/level/hud/trovara_game_ui_view.h"
#include "game/level/hud/ui_slot_view.h"

void RegisterHud(Registry& registry) {
    registry.AddConfig<TimerStyleData>("TimerStyle");
    registry.AddConfig<HudConfig>("Trovara");
    registry.AddView<TrovaraGameUiView>("Trovara GameUi");
    // Adds its views through a function of its own, so they do not appear in this list.
    AddUiSlotViews(registry);
    registry.AddView<HomeButton>();
    registry.AddView<NoAdsButton>();
    registry.AddView<NoAdsPopupView>(TrovaraNoAdsPopup);
    registry.AddView<TopUiAreaView>();
    registry.AddView<GameModeLabel>();
    registry.AddView<BottomBarView>();
    registry.AddView<NextAreaProgressPanel>();
    registry.AddView<RoadMapLayout>();
    registry.AddView<ItemsListView>();
    // ItemsListView asks for this name when the mode has no card template of its own.
    registry.AddView<CollectableGroupProgressView>("ItemCard");
    registry.AddView<CollectableGroupRvOptionView>("RvOfferView");
    registry.AddView<CollectableGroupProgressPopup>("Trovara ProgressPopup");
    registry.AddView<GetExtraItemWithRVOptionView>();
    registry.AddView<TapToStarTimerPanelView>();
    registry.AddView<LevelTimerView>();
    registry.AddView<CountdownTimerView>();
    registry.AddView<RemainingEventTimeUiView>();
    registry.AddView<FlyingElementsSpawnerView>();
    registry.AddView<FlyingElementView>("FlyingElement");
}
