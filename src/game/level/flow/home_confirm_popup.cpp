/*
 * Puts the question of leaving the map to the player and carries out the confirmed exit, either by
 * the rule handed in for the map's mode or by the way home.
 */
#include "game/level/flow/home_confirm_popup.h"

#include "game/level/navigation/going_home.h"
#include "game/level/navigation/home_records.h"
#include "game/map/map_service.h"
#include "game/map/side_hunt.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"

void HomeConfirmPopupView::OnOpened() {
    if (RunningSideHunt()) return;
    const std::string& message = GetCurrentMode()->ConfirmQuitMessage;
    if (!message.empty()) Question.SetKey(message);
}

void HomeConfirmPopupView::GoHome() {
    // Copied before Close, so the way out no longer depends on the entity's record.
    const auto* given = LinkedEntity().Find<WayHome>();
    const std::function<void()> leave = given ? given->Leave : [] { GoBackHome(); };
    Close();
    // The first rule that matches the map's mode replaces leave altogether.
    for (const GameEntity entity : Game().Group(All<MapQuitRule>())) {
        const MapQuitRule& rule = entity.Get<MapQuitRule>();
        if (IsPlayerOnMapOfMode(rule.Mode)) return rule.Quit();
    }
    leave();
}
