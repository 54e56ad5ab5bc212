/*
 * Registers the loading screen, the map commands and a debug page that replays the open map in a
 * chosen design variant.
 */
#include "game/map/loading/register.h"

#include "app/debug/debug_page.h"
#include "app/startup/registry.h"
#include "game/map/loading/loading_screen_view.h"
#include "game/map/loading/map_commands.h"
#include "game/map/map_service.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/world_data.h"

// Starts the open map over with one of its designs, to try what the level editor has saved.
static DebugPage MapVariantsPage() {
    DebugPage page{"Map variants"};
    const MapData* map = CurrentMap();
    // Without an open map the page stays empty.
    for (int variant = 0; map && variant < VariantsCount(*map); ++variant) {
        // Captures by value, as it runs after the loop has ended. The variant is stored before the
        // map is requested, so that the load can read it.
        const auto play = [map, variant] {
            ResetProgress(*map);
            saved::Variation[map->Id].Set(variant);
            RequestMap(*map, "debug", "progression");
        };
        page.Options.push_back({.Name = fmt::format("Play variant {}", variant + 1), .Run = play, .ClosesPanel = true});
    }
    return page;
}

void RegisterMapLoading(Registry& registry) {
    registry.AddView<TrovaraLoadingScreenView>("Trovara LoadingScreenView");
    registry.AddDebugPage(MapVariantsPage);
    AddMapCommands(registry);
}
