/*
 * Asks before leaving a map, with the mode's own question if it has one.
 */
#include "game/flow/home_confirm_popup.h"

#include "game/content/game_mode_data.h"
#include "game/content/world_data.h"
#include "game/home/going_home.h"
#include "game/map/map_service.h"

void HomeConfirmPopupView::OnLinked() {
    MapPopup::OnLinked();
    const MapData* map = CurrentMap();
    // Without a map or a message of its own, Question is left untouched.
    if (map && !ModeOf(*map).ConfirmQuitMessage.empty()) Question.SetKey(ModeOf(*map).ConfirmQuitMessage);
}

void HomeConfirmPopupView::GoHome() {
    GoBackHome();
    Close();
}
