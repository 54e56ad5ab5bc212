#include "game/level/flow/home_confirm_popup.h"

#include "game/level/navigation/going_home.h"
#include "game/level/navigation/side_hunt.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

void HomeConfirmPopupView::OnLinked() {
    MapPopup::OnLinked();
    if (RunningSideHunt()) return;
    const MapData* map = CurrentMap();
    if (map && !ModeOf(*map).ConfirmQuitMessage.empty()) Question.SetKey(ModeOf(*map).ConfirmQuitMessage);
}

void HomeConfirmPopupView::GoHome() {
    Close();
    for (const GameEntity entity : The<GameContext>().Group(All<MapQuitRule>())) {
        const MapQuitRule& rule = entity.Get<MapQuitRule>();
        if (IsPlayerOnMapOfMode(rule.Mode)) return rule.Quit();
    }
    GoBackHome();
}
