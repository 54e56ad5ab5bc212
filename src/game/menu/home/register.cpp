/*
 * Registers what the home screen needs: its menu data, its config, its views and its commands.
 */
#include "game/menu/home/register.h"

#include "app/startup/registry.h"
#include "game/menu/home/home_commands.h"
#include "game/menu/home/home_config.h"
#include "game/menu/home/level_tab.h"
#include "game/menu/home/main_menu_view.h"
#include "game/model/menus/main_menu_data.h"

void RegisterHome(Registry& registry) {
    registry.AddAsset<MainMenuData>("main-menus");
    registry.AddConfig<HomeConfig>("Trovara");
    registry.AddView<TrovaraMainMenuView>("Trovara MainMenu");
    registry.AddView<TabSwipeLevel>();
    registry.AddView<HomeLevelsPanel>();
    // PageOf makes a lock by the name "PageLockView", so this view has to be registered.
    registry.AddView<PageLockView>();
    AddHomeCommands(registry);
}
