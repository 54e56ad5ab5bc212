#include "game/level/flow/reward_popup.h"

#include "game/economy/widgets/chest_view.h"
#include "game/level/hud/mode_colors.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"

void GameModeRewardPopup::OnLinked() {
    MapPopup::OnLinked();
    const MapData* map = CurrentMap();
    const GameModeRewardData* reward = map ? ModeOf(*map).Reward.Get() : nullptr;
    if (!reward || !reward->IsFilled()) return Close();
    Part<GameModeLabel>()->Setup(ModeOf(*map), "@" + TextKey(ModeOf(*map)));
    Part<ChestView>()->Setup(RowsOf(reward->Rewards), *reward->ChestDisplay);
}

void GameModeRewardPopup::OpenChest() {
    Part<ChestView>()->Open();
    IsOpen = true;
}
