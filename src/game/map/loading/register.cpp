#include "game/map/loading/register.h"

#include "app/startup/registry.h"
#include "game/map/loading/loading_screen_view.h"
#include "game/map/loading/map_commands.h"

void RegisterMapLoading(Registry& registry) {
    registry.AddView<TrovaraLoadingScreenView>("Trovara LoadingScreenView");
    AddMapCommands(registry);
}
