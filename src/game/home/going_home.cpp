/*
 * Sends the player home by creating a HomeRequest that names a tab. Without an explicit tab, the
 * mode of the map in play decides which one fits.
 */
#include "game/home/going_home.h"

#include "ecs/contexts.h"
#include "game/content/game_mode_data.h"
#include "game/content/progression_service.h"
#include "game/content/world_data.h"
#include "game/home/main_menu_service.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"

void GoBackHome() { GoBackHome(TabOfMapInPlay()); }

void GoBackHome(UiTab tab, HomeTarget target) {
    GameContext& game = The<GameContext>();
    game.Set<MainMenuNotificationEnabled>(false);
    // The request and the target go onto one entity, so whoever handles the request finds both
    // together.
    game.Create(HomeRequest{tab}, std::move(target));
}

UiTab TabOfMapInPlay() {
    const MapData* map = CurrentMap();
    if (!map) return UiTab::Home;
    const GameMode mode = ModeOf(*map).Type;
    if (IsTimeLimitedEvent(mode)) return UiTab::Events;
    if (!IsChallenge(mode)) {
        // A mode with no place on the progressions belongs to a running event, if there is one;
        // Adventure is excepted below.
        const bool isOfEvent = !PlaceOnProgressions(mode).Mode && The<GameContext>().Has<PlayableTimeLimitedEvent>();
        return isOfEvent && mode != GameMode::Adventure ? UiTab::Events : UiTab::Home;
    }
    // The order is a preference: Activities wins when both tabs are available.
    for (const UiTab tab : {UiTab::Activities, UiTab::Challenges}) {
        if (IsTabAvailable(tab)) return tab;
    }
    return UiTab::Home;
}
