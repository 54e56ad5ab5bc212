/*
 * Hands the rewards of the current map's mode to a chest and opens it on request.
 */
#include "game/flow/reward_popup.h"

#include "game/content/consumable_data.h"
#include "game/content/game_mode_data.h"
#include "game/content/world_data.h"
#include "game/map/map_service.h"
#include "game/widgets/chest_view.h"

void GameModeRewardPopup::OnLinked() {
    MapPopup::OnLinked();
    const MapData* map = CurrentMap();
    const GameModeRewardData* reward = map ? ModeOf(*map).Reward.Get() : nullptr;
    // Closes if there is no map, no reward or an unfilled one, so the chest is set up only with
    // something to show.
    if (!reward || !reward->IsFilled()) return Close();
    Part<ChestView>()->Setup(RowsOf(reward->Rewards), *reward->ChestDisplay);
}

void GameModeRewardPopup::OpenChest() {
    Part<ChestView>()->Open();
    IsOpen = true;
}
