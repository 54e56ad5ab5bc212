/*
 * Tells the screen through IsWaiting whether the level timer stands until the player taps. The
 * arrival of a paused timer raises the flag; Start, or a change of map, lowers it.
 */
#include "game/level/hud/tap_to_start_timer_panel_view.h"

#include "game/boosters/activation/booster_records.h"
#include "game/level/hud/bottom_panel.h"
#include "game/map/level_timer_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/timer/level_timer.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"

void TapToStarTimerPanelView::OnLinked() {
    // This event also fires when the timer is first set.
    Listeners.On<Added<LevelTimer>>(LinkedEntity(), [this] {
        const MapData* map = CurrentMap();
        // The timer must still be paused, so an update of a running timer does not bring the panel
        // back.
        IsWaiting = map && HasPauseTimerOnLevelStart(ModeOf(*map)) && Game().Has<LevelTimerPaused>();
    });
    // Drops a wait left over from the map before. The LevelTimer handler decides anew for this
    // one.
    Listeners.On<Added<MapDataRecord>>(LinkedEntity(), [this] { IsWaiting = false; });
    Listeners.On<Removed<MapDataRecord>>(LinkedEntity(), [this] { IsWaiting = false; });
    // Otherwise boosters could find everything while the clock stands.
    Listeners.On<Added<BoosterUsed>>(LinkedEntity(), [this] {
        if (IsWaiting) Start();
    });
    CentreOnMap(Listeners, call);
}

void TapToStarTimerPanelView::Start() {
    PauseLevelTimer(false);
    IsWaiting = false;
}
