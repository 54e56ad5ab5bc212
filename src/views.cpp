/*
 * Gathers the registration of views and map things in two functions, one for each registry. Most
 * views are added by a function of their own feature, while two classes are registered here
 * directly with a string. A new feature needs its call here to be part of these sets.
 */
#include "app/startup/start_screens.h"
#include "engine/canvas/interface.h"
#include "game/home/main_menu_feature.h"
#include "game/home/tap_to_play.h"
#include "game/map/areas/new_area_popup.h"
#include "game/map/loading/loading_screen.h"
#include "game/map/progress/map_complete_popups.h"
#include "game/map/things.h"
#include "game/settings/settings_screen.h"
#include "lists.h"
#include "ui/effects/effect_view.h"
#include "ui/loading/async_loading.h"
#include "ui/modals/modal_view.h"

void AddAllViews(Interface& interface) {
    UseModalViews(interface);
    AddLoadingView(interface);
    AddStartScreens(interface);
    AddMainMenuViews(interface);
    AddTapToPlay(interface);
    AddSettingsViews(interface);
    AddMapCompletePopups(interface);
    interface.AddClass<UnlockNextAreaPopupView>("Trovara UnlockNextAreaPopup");
    interface.AddClass<LoadingScreen>("Trovara LoadingScreenView");
}

void AddAllThings(Templates& templates) {
    AddEffects(templates);
    AddMapThings(templates);
}
