#include "game/menu/home/register.h"

#include "app/startup/registry.h"
#include "game/menu/home/home_commands.h"
#include "game/menu/home/level_grid_element.h"
#include "game/menu/home/level_tab.h"
#include "game/menu/home/main_menu_data.h"
#include "game/menu/home/main_menu_view.h"

void RegisterHome(Registry& registry) {
    registry.AddAsset<MainMenuData>("main-menus");
    registry.AddView<TrovaraMainMenuView>("Trovara MainMenu");
    registry.AddView<TabSwipeLevel>();
    registry.AddView<HomeLevelsPanel>();
    registry.AddView<HomeLevelGridElement>();
    AddHomeCommands(registry);
}
