#include "app/startup/start_screens.h"
#include "app/systems/safe_area_camera.h"
#include "engine/canvas/interface.h"
#include "game/economy/shop/shop_views.h"
#include "game/economy/widgets/widgets.h"
#include "game/level/flow/flow_views.h"
#include "game/level/hud/hud_view.h"
#include "game/level/tutorial/tutorial_screen.h"
#include "game/map/loading/loading_screen.h"
#include "game/map/things.h"
#include "game/menu/home/main_menu_feature.h"
#include "game/menu/settings/settings_screen.h"
#include "game/menu/updates/update_popup.h"
#include "program/lists.h"
#include "services/ads/ui_banner.h"
#include "ui/debug/debug_panel.h"
#include "ui/effects/effect_view.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_view.h"
#include "ui/screens/pause_button.h"
#include "ui/system_popups/system_popups.h"

void AddAllViews(Interface& interface) {
    UseModalViews(interface);
    AddLoadingView(interface);
    interface.AddClass<PauseButton>();
    AddDebugPanelView(interface);
    AddSystemPopups(interface);
    interface.AddClass<UiBanner>();
    AddStartScreens(interface);
    AddMainMenuViews(interface);
    AddFlowViews(interface);
    AddSettingsViews(interface);
    AddWidgets(interface);
    AddShopViews(interface);
    AddHudViews(interface);
    AddTutorialViews(interface);
    AddUpdatePopup(interface);
    interface.AddClass<LoadingScreen>("Trovara LoadingScreenView");
}

void AddAllThings(Templates& templates) {
    AddSafeAreaCamera(templates);
    AddEffects(templates);
    AddMapThings(templates);
}
